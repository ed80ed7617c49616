import { encodedPath, type Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, getReplyMessage, parseListReply, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller, type SendOptions } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { getSignedInUser } from '@/common/session/session'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { showTableDetail } from '@/common/ui/dialogs/details'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { popupMsg } from '@/common/ui/messages'
import { createLogTable, REMINDER_TYPE, createReminderBody, createReminderFields } from './reminderRule'
import type { ReminderForm, ReminderLog, ReminderRule } from './reminderRule'

const addSocietyToPath = (path: string) => encodedPath`${path}/${getSignedInUser().societyId}`

/** The service's path really is spelt "reminer". */
const getRulePath = () => addSocietyToPath('autoduereminer')

/** The replies often contain only a status and no message. */
const getReplyText = (reply: ApiReply) => getReplyMessage(reply) ?? reply.status

const RULE_WRITE_OPTIONS: SendOptions<ApiReply> = {
  successText: getReplyText,
  failureText: getReplyText,
  fallbackText: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
}

export class AutoRemindersController extends Controller {
  readonly autoReminders = this.addController(
    new LoadedList<ReminderRule, Query>((query) =>
      DataService.getRequest(addSocietyToPath('allautoduereminders'), query),
    ),
  )

  override start(): void {
    void this.getAutoReminders()
  }

  async getAutoReminders(bill_type?: number): Promise<void> {
    await this.autoReminders.load({ type: REMINDER_TYPE, bill_type })
  }

  async getAutoReminderLogs({ id, name }: ReminderRule): Promise<void> {
    const request = DataService.getRequest(addSocietyToPath('autoreminderlogs'), { id })
    const reply = await this.getAcceptedReply('logs', request, { isAccepted: isSuccess, failureText: getReplyText })
    if (!reply) return
    const { rows, columns } = createLogTable(parseListReply<ReminderLog>(reply).rows)
    if (!rows.length) return popupMsg({ warning: LANG.NO_LOGS_FOUND_IN_THE_UI })
    await showTableDetail(insertValues(LANG.LOG_OF_AUTO_REMINDER, { name: name ?? '' }), rows, { columns })
  }

  async openRuleForm(rule?: ReminderRule): Promise<void> {
    await openPrompt({
      heading: rule ? `${LANG.EDIT}: ${rule.name ?? LANG.REMINDER}` : LANG.ADD_REMINDER,
      fields: createReminderFields(rule),
      okLabel: LANG.SAVE,
      onSave: (form) => this.addAutoReminder(form, rule),
    })
  }

  async updateAutoReminderStatus(rule: ReminderRule, status: 0 | 1): Promise<void> {
    const request = async () =>
      DataService.putRequest(getRulePath(), { ...(await this.autoReminders.loadCurrentVersion(rule)), status })
    if (await this.sendWrite(`switch ${rule.id}`, request, { ...RULE_WRITE_OPTIONS, isRepeatable: true }))
      rule.status = status
  }

  private async addAutoReminder(form: ReminderForm, rule?: ReminderRule): Promise<boolean> {
    if (!validateForm([[!Number.isInteger(form.days), LANG.DAYS_MUST_BE_WHOLE, 'days']])) return false
    const saveRule = async () => {
      if (!rule) return DataService.postRequest(getRulePath(), createReminderBody(form))
      const currentRule = await this.autoReminders.loadCurrentVersion(rule)
      const mergedForm = mergeChanges(
        createForm(createReminderFields(currentRule)),
        createForm(createReminderFields(rule)),
        form,
      )
      return DataService.putRequest(getRulePath(), createReminderBody(mergedForm, currentRule))
    }
    if (!(await this.sendWrite(`save ${rule?.id}`, saveRule, RULE_WRITE_OPTIONS))) return false
    void this.autoReminders.reload()
    return true
  }
}

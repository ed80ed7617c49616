import { at, type Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, messageOf, rowsOf, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller, type Report } from '@/common/screen/Controller'
import { laidOver } from '@/common/screen/laidOver'
import { signedInUser } from '@/common/session/session'
import { ask } from '@/common/ui/dialogs/ask'
import { showTableDetail } from '@/common/ui/dialogs/details'
import { passes } from '@/common/ui/inputs/checks'
import { blankForm } from '@/common/ui/inputs/fields'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { popupMsg } from '@/common/ui/messages'
import { logTable, REMINDER_TYPE, reminderBody, reminderFields } from './reminderRule'
import type { ReminderForm, ReminderLog, ReminderRule } from './reminderRule'

const own = (path: string) => at`${path}/${signedInUser().societyId}`

/** The service spells it so. */
const savePath = () => own('autoduereminer')

/** These calls often answer with their status alone. */
const inWords = (reply: ApiReply) => messageOf(reply) ?? reply.status

const TOLD: Report<ApiReply> = {
  success: inWords,
  failure: inWords,
  unanswered: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
}

export class AutoRemindersController extends Controller {
  readonly autoReminders = this.has(
    new LoadedList<ReminderRule, Query>((query) => DataService.getRequest(own('allautoduereminders'), query)),
  )

  override start(): void {
    void this.getAutoReminders()
  }

  async getAutoReminders(bill_type?: number): Promise<void> {
    await this.autoReminders.load({ type: REMINDER_TYPE, bill_type })
  }

  async getAutoReminderLogs({ id, name }: ReminderRule): Promise<void> {
    const request = DataService.getRequest(own('autoreminderlogs'), { id })
    const reply = await this.read('logs', request, { accepted: isSuccess, failure: inWords })
    if (!reply) return
    const { rows, columns } = logTable(rowsOf<ReminderLog>(reply).rows)
    if (!rows.length) return popupMsg({ warning: LANG.NO_LOGS_FOUND_IN_THE_UI })
    await showTableDetail(fill(LANG.LOG_OF_AUTO_REMINDER, { name: name ?? '' }), rows, { columns })
  }

  /** Without a rule, a new one. */
  async openForm(rule?: ReminderRule): Promise<void> {
    await ask({
      heading: rule ? `${LANG.EDIT}: ${rule.name ?? LANG.REMINDER}` : LANG.ADD_REMINDER,
      fields: reminderFields(rule),
      ok: LANG.SAVE,
      save: (form) => this.addAutoReminder(form, rule),
    })
  }

  async updateAutoReminderStatus(rule: ReminderRule, status: 0 | 1): Promise<void> {
    const request = async () =>
      DataService.putRequest(savePath(), { ...(await this.autoReminders.current(rule)), status })
    if (await this.send(`switch ${rule.id}`, request, { ...TOLD, repeatable: true })) rule.status = status
  }

  private async addAutoReminder(form: ReminderForm, rule?: ReminderRule): Promise<boolean> {
    if (!passes([[!Number.isInteger(form.days), LANG.DAYS_MUST_BE_WHOLE, 'days']])) return false
    const save = async () => {
      if (!rule) return DataService.postRequest(savePath(), reminderBody(form))
      const now = await this.autoReminders.current(rule)
      const changed = laidOver(blankForm(reminderFields(now)), blankForm(reminderFields(rule)), form)
      return DataService.putRequest(savePath(), reminderBody(changed, now))
    }
    if (!(await this.send(`save ${rule?.id}`, save, TOLD))) return false
    void this.autoReminders.reload()
    return true
  }
}

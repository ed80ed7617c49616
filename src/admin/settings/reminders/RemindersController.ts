import { mergeChanges } from '@/common/screen/mergeChanges'
import { createForm } from '@/common/ui/inputs/fields'
import { DataService } from '@/common/http/DataService'
import { containsList, hasNoError, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { parseJsonFields } from '@/common/society/jsonFields'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { createReminderBody, createReminderFields, type Reminder, type ReminderForm } from './reminderForm'

async function loadReminders(): Promise<unknown> {
  const reply = await DataService.getPPMRequest(DataService.societyPath('tasksbycategory'), { category: 'REMINDER' })
  return containsList(reply)
    ? parseListReply<object>(reply).rows.map((row) => parseJsonFields<Reminder>(row, ['data']))
    : reply
}

const postToReminders = (path: string, body: object) => DataService.postPPMRequest(DataService.societyPath(path), body)

const splitList = (text: string) => text.split(',').filter(Boolean)

/** Converts the recipients to lists, because `mergeChanges` merges lists, but replaces a text as a whole. */
const splitRecipients = (form: ReminderForm) => ({
  ...form,
  emails: splitList(form.emails),
  phones: splitList(form.phones),
  esc_emails: splitList(form.esc_emails),
  esc_phones: splitList(form.esc_phones),
})

/** Dates of which the society wants to be reminded each year, such as the end of an insurance. */
export class RemindersController extends Controller {
  readonly list = this.addController(new LoadedList<Reminder>(loadReminders))

  override start(): void {
    void this.list.load()
  }

  async editReminder(reminder?: Reminder): Promise<void> {
    await openPrompt({
      heading: reminder ? LANG.REMINDER : LANG.ADD_REMINDER,
      fields: createReminderFields(reminder),
      okLabel: LANG.SAVE,
      onSave: (form) => this.addReminder(form, reminder),
    })
  }

  async deleteConfirmation({ id, name }: Reminder): Promise<void> {
    const lines = [LANG.DO_YOU_WANT_TO_DELETE_REMINDER + (name ?? '')]
    if (!(await openPrompt({ heading: LANG.DELETE_REMINDER_CONFIRMATION, lines, isDangerous: true }))) return
    const request = () => postToReminders('deletetask', { id })
    const sendOptions = {
      isAccepted: hasNoError,
      successText: LANG.REMINDER_DELETED_SUCCESSFULLY,
      fallbackText: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
    }
    if (await this.sendWrite(`delete ${id}`, request, sendOptions)) await this.list.reload()
  }

  private async addReminder(form: ReminderForm, reminder?: Reminder): Promise<boolean> {
    if (!validateForm([[!form.planned_completion_date, LANG.REMINDER_DATE_IS_REQUIRED, 'planned_completion_date']]))
      return false
    const save = async () => {
      if (!reminder) return postToReminders('addtask', createReminderBody(form))
      const currentReminder = await this.list.loadCurrentVersion(reminder)
      const [currentForm, formBefore] = [currentReminder, reminder].map((one) =>
        splitRecipients(createForm(createReminderFields(one))),
      )
      const mergedForm = mergeChanges(currentForm!, formBefore, splitRecipients(form))
      const recipientTexts = {
        emails: mergedForm.emails.join(),
        phones: mergedForm.phones.join(),
        esc_emails: mergedForm.esc_emails.join(),
        esc_phones: mergedForm.esc_phones.join(),
      }
      return postToReminders('updatetask', createReminderBody({ ...mergedForm, ...recipientTexts }, currentReminder))
    }
    const sendOptions = {
      isAccepted: hasNoError,
      successText: LANG.REQUEST_SUBMITTED_SUCCESSFULLY,
      fallbackText: LANG.GETTING_SOME_PROBLEM_PLEASE_RELOAD_YOUR_PAGE,
    }
    if (!(await this.sendWrite(`save ${reminder?.id}`, save, sendOptions))) return false
    void this.list.reload()
    return true
  }
}

import { mergeChanges } from '@/common/screen/laidOver'
import { createForm } from '@/common/ui/inputs/fields'
import { DataService } from '@/common/http/DataService'
import { containsList, isNoError, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { parseJsonFields } from '@/common/society/jsonFields'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { reminderBody, reminderFields, type Reminder, type ReminderForm } from './reminderForm'

async function getReminders(): Promise<unknown> {
  const reply = await DataService.getPPMRequest(DataService.societyPath('tasksbycategory'), { category: 'REMINDER' })
  return containsList(reply)
    ? parseListReply<object>(reply).rows.map((row) => parseJsonFields<Reminder>(row, ['data']))
    : reply
}

const post = (path: string, body: object) => DataService.postPPMRequest(DataService.societyPath(path), body)

const listOf = (text: string) => text.split(',').filter(Boolean)

/** Recipients are typed as one text, but others add to them too. */
const withLists = (form: ReminderForm) => ({
  ...form,
  emails: listOf(form.emails),
  phones: listOf(form.phones),
  esc_emails: listOf(form.esc_emails),
  esc_phones: listOf(form.esc_phones),
})

/** Dates of which the society wants to be reminded each year, such as the end of an insurance. */
export class RemindersController extends Controller {
  readonly list = this.addController(new LoadedList<Reminder>(getReminders))

  override start(): void {
    void this.list.load()
  }

  /** The dialog of a new reminder, or of this one. */
  async editReminder(reminder?: Reminder): Promise<void> {
    await askQuestion({
      heading: reminder ? LANG.REMINDER : LANG.ADD_REMINDER,
      fields: reminderFields(reminder),
      okLabel: LANG.SAVE,
      onSave: (form) => this.addReminder(form, reminder),
    })
  }

  async deleteConfirmation({ id, name }: Reminder): Promise<void> {
    const lines = [LANG.DO_YOU_WANT_TO_DELETE_REMINDER + (name ?? '')]
    if (!(await askQuestion({ heading: LANG.DELETE_REMINDER_CONFIRMATION, lines, isDangerous: true }))) return
    const request = () => post('deletetask', { id })
    const report = {
      isAccepted: isNoError,
      successText: LANG.REMINDER_DELETED_SUCCESSFULLY,
      fallbackText: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
    }
    if (await this.sendWrite(`delete ${id}`, request, report)) await this.list.reload()
  }

  private async addReminder(form: ReminderForm, reminder?: Reminder): Promise<boolean> {
    if (!validateForm([[!form.planned_completion_date, LANG.REMINDER_DATE_IS_REQUIRED, 'planned_completion_date']]))
      return false
    const save = async () => {
      if (!reminder) return post('addtask', reminderBody(form))
      const now = await this.list.loadCurrentVersion(reminder)
      const [shown, before] = [now, reminder].map((one) => withLists(createForm(reminderFields(one))))
      const changed = mergeChanges(shown!, before, withLists(form))
      const texts = {
        emails: changed.emails.join(),
        phones: changed.phones.join(),
        esc_emails: changed.esc_emails.join(),
        esc_phones: changed.esc_phones.join(),
      }
      return post('updatetask', reminderBody({ ...changed, ...texts }, now))
    }
    const report = {
      isAccepted: isNoError,
      successText: LANG.REQUEST_SUBMITTED_SUCCESSFULLY,
      fallbackText: LANG.GETTING_SOME_PROBLEM_PLEASE_RELOAD_YOUR_PAGE,
    }
    if (!(await this.sendWrite(`save ${reminder?.id}`, save, report))) return false
    void this.list.reload()
    return true
  }
}

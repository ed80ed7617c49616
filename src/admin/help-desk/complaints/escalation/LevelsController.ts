import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { parseJsonList } from '@/common/format/decoded'
import { DataService } from '@/common/http/DataService'
import { requireUnchanged, readBeforeWrite } from '@/common/http/current'
import { isNoError, getReplyMessage, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller, type Report } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { showTableDetail } from '@/common/ui/dialogs/details'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { ESCALATED_COLUMNS } from './columns'

export type Category = 'NOT_CLOSED' | 'NOT_ASSIGNED'

export interface Level {
  id?: number
  category?: Category
  /** Its place in its category, from 1. */
  level: number
  name?: string | null
  emails?: string | null
}

/** A `Report` that says `otherwise` when the service accepts a write without a message. */
export const toldAs = (otherwise: string): Report<ApiReply> => ({
  isAccepted: isNoError,
  successText: (reply) => getReplyMessage(reply) ?? otherwise,
  fallbackText: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
})

const getLevels = () => DataService.getRequest(DataService.societyPath('escalationLevel'))
const pathOf = ({ level }: Level, action: string) => DataService.societyPath(encodedPath`level/${level}/${action}`)
const formOf = ({ name, emails }: Partial<Level>) => ({ name: name ?? '', emails: emails ?? '' })
type LevelForm = ReturnType<typeof formOf>

/** Who is told, level by level, about complaints that are not closed or not assigned. */
export class LevelsController extends Controller {
  readonly levels = this.addController(new LoadedList<Level>(getLevels))

  override start(): void {
    void this.levels.load()
  }

  levelsOf(category: Category): Level[] {
    return this.levels.rows.filter((level) => level.category === category).sort((one, other) => one.level - other.level)
  }

  async addEscalation(category: Category): Promise<void> {
    await this.askLevel(LANG.ADD_ESCALATION, {}, (form) => this.add(category, form))
  }

  async editEscalation(level: Level): Promise<void> {
    const before = formOf(level)
    await this.askLevel(`${LANG.LEVEL_OF_ESCALATION} ${level.level}`, level, (form) => {
      const edit = (now: Level) => ({ ...mergeChanges<Partial<Level>>(now, before, form), status: 1 })
      return this.change(level, 'updateEscalationLevel', LANG.UPDATED_SUCCESSFULLY, edit)
    })
  }

  async deleteEscalation(level: Level): Promise<void> {
    await askQuestion({
      heading: LANG.DELETE,
      lines: [`${LANG.LEVEL_OF_ESCALATION} ${level.level}: ${level.name ?? ''}`],
      okLabel: LANG.DELETE,
      isDangerous: true,
      onSave: () => this.change(level, 'deleteEscalationLevel', LANG.LEVEL_DELETED),
    })
  }

  async notifyEscalation(level: Level): Promise<void> {
    await this.change(level, 'escalateComplaint', LANG.NOTIFIED)
  }

  async getEscalationComplaints(level: Level): Promise<void> {
    const request = DataService.getRequest<ApiReply<{ complaints?: Complaint[] }>>(
      pathOf(level, 'escalatedComplaints'),
      { category: level.category },
    )
    const reply = await this.acceptedReply('complaints', request, { failureTone: 'warning', place: 'panel' })
    if (!reply) return
    const complaints = parseJsonList(reply.data?.complaints)
    await showTableDetail(LANG.ESCALATED_COMPLAINTS, complaints, { columns: ESCALATED_COLUMNS })
  }

  private async askLevel(heading: string, level: Partial<Level>, save: (form: LevelForm) => Promise<boolean>) {
    const { name, emails } = formOf(level)
    await askQuestion({
      heading,
      fields: {
        name: { type: 'text', label: LANG.NAME, required: true, initialValue: name },
        emails: { type: 'lines', label: LANG.EMAILS_SEPREATED_BY_COMA, initialValue: emails },
      },
      okLabel: LANG.SAVE,
      onSave: (form) =>
        validateForm([
          [form.name.length > 60, LANG.LEVEL_NAME_TOO_LONG, 'name'],
          [form.emails.length > 150, LANG.EMAILS_SHOULD_BE_150_CHARACTERS, 'emails'],
        ]) && save(form),
    })
  }

  /** Two people may add the next level, so it gets its number from the list as it is now. */
  private add(category: Category, form: LevelForm): Promise<boolean> {
    const add = async () => {
      const levels = getRowsOrThrow<Level>(await readBeforeWrite(getLevels()))
      const numbers = levels.map((other) => (other.category === category && Number(other.level)) || 0)
      const level = { category, level: Math.max(0, ...numbers) + 1, ...form, status: 1 }
      return DataService.postRequest(DataService.societyPath('addEscalationLevel'), level)
    }
    return this.write(`add ${category} ${form.name}`, add, LANG.ESCALATION_LEVEL_ADDED)
  }

  private change(level: Level, action: string, done: string, edit?: (now: Level) => object): Promise<boolean> {
    const change = async () => {
      const latest = this.levels.loadCurrentVersion(level)
      const now = await (edit ? latest : requireUnchanged(level, latest, 'level', 'name'))
      return DataService.postRequest(pathOf(now, action), edit?.(now) ?? now)
    }
    return this.write(`${action} ${level.id}`, change, done)
  }

  private async write(name: string, request: () => Promise<ApiReply>, done: string): Promise<boolean> {
    return Boolean(await this.sendWrite(name, request, { ...toldAs(done), reloadAfterwards: this.levels.reload }))
  }
}

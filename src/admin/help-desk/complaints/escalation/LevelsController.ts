import type { Complaint } from '@/common/complaints/complaintRecord'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError, messageOf, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller, type Report } from '@/common/screen/Controller'
import { ask } from '@/common/ui/dialogs/ask'
import { showTableDetail } from '@/common/ui/dialogs/details'
import { passes } from '@/common/ui/inputs/checks'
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
  accepted: isNoError,
  success: (reply) => messageOf(reply) ?? otherwise,
  unanswered: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
})

const pathOf = ({ level }: Level, action: string) => DataService.own(at`level/${level}/${action}`)

/** Who is told, level by level, about complaints that are not closed or not assigned. */
export class LevelsController extends Controller {
  readonly levels = this.has(new LoadedList<Level>(() => DataService.getRequest(DataService.own('escalationLevel'))))

  override start(): void {
    void this.levels.load()
  }

  /** A new level's number comes from the list, so none can be added until the list has loaded. */
  get mayAdd(): boolean {
    return !this.levels.loading && !this.levels.reason
  }

  levelsOf(category: Category): Level[] {
    return this.levels.rows.filter((level) => level.category === category).sort((one, other) => one.level - other.level)
  }

  async addEscalation(category: Category): Promise<void> {
    const highest = Math.max(0, ...this.levelsOf(category).map(({ level }) => Number(level) || 0))
    await this.editEscalation({ category, level: highest + 1 })
  }

  async editEscalation(level: Level): Promise<void> {
    await ask({
      heading: `${LANG.LEVEL} ${level.level}`,
      fields: {
        name: { type: 'text', label: LANG.NAME, needed: true, value: level.name ?? '' },
        emails: { type: 'lines', label: LANG.EMAILS_SEPREATED_BY_COMA, value: level.emails ?? '' },
      },
      ok: LANG.SAVE,
      save: ({ name, emails }) =>
        passes([
          [name.length > 60, LANG.LEVEL_NAME_TOO_LONG, 'name'],
          [emails.length > 150, LANG.EMAILS_SHOULD_BE_150_CHARACTERS, 'emails'],
        ]) && this.save({ ...level, name, emails, status: 1 }),
    })
  }

  async deleteEscalation(level: Level): Promise<void> {
    await ask({
      heading: LANG.DELETE,
      lines: [`${LANG.LEVEL} ${level.level}: ${level.name ?? ''}`],
      ok: LANG.DELETE,
      danger: true,
      save: () => this.change(pathOf(level, 'deleteEscalationLevel'), level, LANG.LEVEL_DELETED),
    })
  }

  async notifyEscalation(level: Level): Promise<void> {
    const post = () => DataService.postRequest(pathOf(level, 'escalateComplaint'), level)
    await this.send(`notify ${level.id}`, post, toldAs(LANG.NOTIFIED))
  }

  async getEscalationComplaints(level: Level): Promise<void> {
    const request = DataService.getRequest<ApiReply<{ complaints?: Complaint[] }>>(
      pathOf(level, 'escalatedComplaints'),
      { category: level.category },
    )
    const reply = await this.read('complaints', request, { kind: 'warning', place: 'panel' })
    if (!reply) return
    const complaints = Object.values(reply.data?.complaints ?? [])
    await showTableDetail(LANG.ESCALATED_COMPLAINTS, complaints, { columns: ESCALATED_COLUMNS })
  }

  private save(level: Level & { status: 1 }): Promise<boolean> {
    return level.id
      ? this.change(pathOf(level, 'updateEscalationLevel'), level, LANG.UPDATED_SUCCESSFULLY)
      : this.change(DataService.own('addEscalationLevel'), level, LANG.ESCALATION_LEVEL_ADDED)
  }

  private async change(path: string, level: Level, done: string): Promise<boolean> {
    const changed = await this.send('level', () => DataService.postRequest(path, level), toldAs(done))
    if (changed) void this.levels.reload()
    return Boolean(changed)
  }
}

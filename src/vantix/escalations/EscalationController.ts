import { findCurrentVersion } from '@/common/http/currentVersion'
import { getRowsOrThrow } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { toast } from '@/common/toast'
import { WholeList } from '@/common/ui/lists/WholeList'
import { SITE_AND_USER_FIELDS } from '../api/context'
import { EscalationService } from '../api/EscalationService'
import { warningDelete } from '../frame/warningDelete'
import type { Escalation, EscalationLevel } from '../records/escalation'
import { RecordEditor } from '../viewer/RecordEditor'

const MAX_ESCALATION_LEVELS = 5

export interface EscalationProps {
  escalation: Escalation
  // Callbacks instead of events, because a viewer that was closed during a save can't emit events.
  onSaved?: (escalation: Escalation) => unknown
  onDelete?: (escalation: Escalation) => unknown
}

/** An escalation matrix. Each level contains a delay, and the people who are notified after it. */
export class EscalationController extends Controller {
  readonly editor: RecordEditor<Escalation>
  readonly levels: WholeList<EscalationLevel>

  constructor(private readonly props: EscalationProps) {
    super()
    const { escalation } = props
    this.levels = this.addController(new WholeList(() => EscalationService.getLevels(escalation)))
    this.editor = this.addController(
      new RecordEditor(
        escalation,
        (change) => EscalationService.updateEscalation({ ...this.editor.record, ...change }),
        this.onChangeSaved,
        (record) => findCurrentVersion(record, EscalationService.getEscalations()),
      ),
    )
  }

  override start(): void {
    void this.levels.reload()
  }

  get canAddLevel(): boolean {
    return !this.levels.loading && !this.levels.failed && !this.isPending('levels')
  }

  async deleteEscalation(): Promise<void> {
    const { record } = this.editor
    if (!(await warningDelete(record))) return
    if (await this.sendWrite('delete', () => EscalationService.deleteEscalation(record))) this.props.onDelete?.(record)
  }

  async addLevel(): Promise<void> {
    if (!this.canAddLevel) return
    const addNextLevel = () => {
      const level = this.levels.allRows.length + 1
      const draft = { escalation_uuid: this.editor.record.uuid, level, Name: `Level ${level}`, delay: '60' }
      return EscalationService.addLevel(draft)
    }
    if (await this.sendWrite('levels', addNextLevel, { beforeRequest: this.reloadLevelsAndCheckLimit }))
      await this.levels.reload()
  }

  /** Returns whether a level can be added. Reloads the levels first, because the new one gets the next number. */
  private async reloadLevelsAndCheckLimit(): Promise<boolean> {
    this.levels.allRows = getRowsOrThrow(await EscalationService.getLevels(this.editor.record))
    const hasMaxLevels = this.levels.allRows.length >= MAX_ESCALATION_LEVELS
    if (hasMaxLevels) toast('warning', insertValues(LANG.MAXIMUM_LEVELS, { count: MAX_ESCALATION_LEVELS }))
    return !hasMaxLevels
  }

  async deleteLevel(level: EscalationLevel): Promise<void> {
    if (!(await warningDelete(level))) return
    if (!(await this.sendWrite(`delete ${level.uuid}`, () => EscalationService.deleteLevel(level)))) return
    this.levels.allRows = this.levels.allRows.filter(({ uuid }) => uuid !== level.uuid)
    await this.levels.reload()
    await this.reorderLevels()
  }

  /** Numbers the levels 1, 2, 3 … again. This also closes gaps that remain because the service refused a change. */
  private async reorderLevels(): Promise<void> {
    const pendingSaves = this.levels.allRows.flatMap(({ uuid, level }, at) => {
      const saveLevelNumber = () => EscalationService.updateLevel({ uuid, level: at + 1 })
      return Number(level) === at + 1 ? [] : this.sendWrite(`number ${uuid} ${at}`, saveLevelNumber)
    })
    if (pendingSaves.length) await Promise.all(pendingSaves).then(this.levels.reload)
  }

  private onChangeSaved(): void {
    Object.assign(this.editor.record, SITE_AND_USER_FIELDS.updated_by(), { updated_at: Date.now() })
    this.props.onSaved?.(this.editor.record)
  }
}

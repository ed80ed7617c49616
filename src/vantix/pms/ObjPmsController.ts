import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { containsText } from '@/common/ui/lists/matches'
import { EscalationService } from '../api/EscalationService'
import { PMService } from '../api/PMService'
import { site } from '../frame/siteCaches'
import type { ByUuid } from '../records/node'
import type { PMRow } from '../records/pm'
import { openPm } from '../viewer/openPm'

export interface ObjPmsProps {
  /** The asset or the escalation matrix. */
  object: ByUuid
  /** `showSelectBox` offers to link and unlink the PMs of an escalation matrix. */
  viewData: { type: 'asset' | 'escalation'; showSelectBox?: boolean }
  search?: string
}

/** The PMs of an asset or of an escalation matrix. */
export class ObjPmsController extends Controller {
  /** Undefined until they have arrived. */
  pms?: PMRow[]
  /** Why they could not be loaded. */
  reason?: string
  /** The uuid of the PM to link. */
  chosen?: string

  constructor(private readonly props: ObjPmsProps) {
    super()
  }

  get rows(): PMRow[] {
    return (this.pms ?? []).filter((row) => containsText(row, this.props.search ?? ''))
  }

  get mayLink(): boolean {
    return this.props.viewData.type === 'escalation' && Boolean(this.props.viewData.showSelectBox)
  }

  get choices() {
    return site.PM_DISP.map(({ uuid, Name, ass, loc = '' }) => ({
      value: uuid,
      label: ass ? `${Name} [ ${ass} : ${loc} ]` : Name,
    }))
  }

  override start(): void {
    void this.load()
  }

  override reloadShownData(): void {
    void this.load()
  }

  async load(): Promise<void> {
    const { uuid } = this.props.object
    const isAsset = this.props.viewData.type === 'asset'
    const asked = isAsset ? PMService.getPMByAsset({ asset_uuid: uuid }) : EscalationService.getAssociatedPms({ uuid })
    const outcome = await this.replyOrReason('pms', asked, containsList)
    if (!outcome) return
    this.reason = outcome.reason
    if (outcome.reply) this.pms = parseListReply<PMRow>(outcome.reply).rows
  }

  /** The PM may have gone to another asset, so the list is read again after a change. */
  async open(pm: PMRow): Promise<void> {
    await openPm({ pm }, this.load)
  }

  async associatePm(): Promise<void> {
    const { chosen } = this
    if (!chosen || !(await this.sendWrite(`link ${chosen}`, () => EscalationService.associatePm(this.linkTo(chosen)))))
      return
    if (this.chosen === chosen) this.chosen = undefined
    await this.load()
  }

  async dissociatePm({ pm }: PMRow): Promise<void> {
    if (await this.sendWrite(`unlink ${pm.uuid}`, () => EscalationService.dissociatePm(this.linkTo(pm.uuid))))
      await this.load()
  }

  private linkTo(uuid: string) {
    return { uuid, escalation_uuid: this.props.object.uuid }
  }
}

import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { containsText } from '@/common/ui/lists/containsText'
import { EscalationService } from '../api/EscalationService'
import { PMService } from '../api/PMService'
import { site } from '../frame/siteCaches'
import type { WithUuid } from '../records/node'
import type { PMRow } from '../records/pm'
import { openPm } from '../viewer/openPm'

export interface LinkedPmsProps {
  /** The asset or the escalation matrix. */
  object: WithUuid
  /** `showSelectBox` lets the person link and unlink the maintenance plans of an escalation matrix. */
  viewData: { type: 'asset' | 'escalation'; showSelectBox?: boolean }
  search?: string
}

/** The maintenance plans of an asset or of an escalation matrix. */
export class LinkedPmsController extends Controller {
  pms?: PMRow[]
  /** Why the maintenance plans could not be loaded. */
  reason?: string
  chosenPmUuid?: string

  constructor(private readonly props: LinkedPmsProps) {
    super()
  }

  get rows(): PMRow[] {
    return (this.pms ?? []).filter((row) => containsText(row, this.props.search ?? ''))
  }

  get canLink(): boolean {
    return this.props.viewData.type === 'escalation' && Boolean(this.props.viewData.showSelectBox)
  }

  get pmChoices() {
    return site.PM_DISP.map(({ uuid, Name, ass, loc = '' }) => ({
      value: uuid,
      label: ass ? `${Name} [ ${ass} : ${loc} ]` : Name,
    }))
  }

  override start(): void {
    void this.loadLinkedPms()
  }

  override reloadShownData(): void {
    void this.loadLinkedPms()
  }

  async loadLinkedPms(): Promise<void> {
    const { uuid } = this.props.object
    const isAsset = this.props.viewData.type === 'asset'
    const request = isAsset
      ? PMService.getPMByAsset({ asset_uuid: uuid })
      : EscalationService.getAssociatedPms({ uuid })
    const outcome = await this.getReplyOrFailureReason('pms', request, containsList)
    if (!outcome) return
    this.reason = outcome.reason
    if (outcome.reply) this.pms = parseListReply<PMRow>(outcome.reply).rows
  }

  /** Loads the list again after a change, because the maintenance plan may now belong to another asset. */
  async openPmDialog(pm: PMRow): Promise<void> {
    await openPm({ pm }, this.loadLinkedPms)
  }

  async associatePm(): Promise<void> {
    const { chosenPmUuid } = this
    if (
      !chosenPmUuid ||
      !(await this.sendWrite(`link ${chosenPmUuid}`, () =>
        EscalationService.associatePm(this.createLink(chosenPmUuid)),
      ))
    )
      return
    if (this.chosenPmUuid === chosenPmUuid) this.chosenPmUuid = undefined
    await this.loadLinkedPms()
  }

  async dissociatePm({ pm }: PMRow): Promise<void> {
    if (await this.sendWrite(`unlink ${pm.uuid}`, () => EscalationService.dissociatePm(this.createLink(pm.uuid))))
      await this.loadLinkedPms()
  }

  private createLink(uuid: string) {
    return { uuid, escalation_uuid: this.props.object.uuid }
  }
}

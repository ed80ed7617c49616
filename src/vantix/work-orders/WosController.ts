import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { hasRight } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { Pages } from '@/common/ui/lists/Pages'
import { WorkOrderService } from '../api/WorkOrderService'
import type { PPMNode } from '../records/node'
import type { WorkOrder, WorkOrderRow } from '../records/workOrder'
import { warningDelete } from '../frame/warningDelete'
import { addWorkOrder } from './adding/addWorkOrder'
import { notifyWorkOrderListeners, onWorkOrderChange, type WorkOrderNews } from './news'

export interface ObjWosProps {
  /** The asset, location or team. */
  formData: PPMNode
  breakdown?: boolean
  /** Without a `parent_type` the object is an asset. */
  config?: { parent_type?: 'LOCATION' | 'TEAM'; disable_detach?: boolean; disable_delete?: boolean }
}

/** The work orders of one object, five at a time. */
export class WosController extends Controller {
  private readonly user = getSignedInUser()
  readonly maySwitchSelf = this.user.role !== 'groundstaff'
  readonly mayAdd = hasRight(this.user.permissions, 'PPM_WRK', 'C')
  isSelf = !this.maySwitchSelf
  status = 'OPEN'
  readonly pages = this.addController(
    new Pages<WorkOrderRow>((_, page) => this.getPage(page), { size: 5, append: true, key: ({ wo }) => wo.uuid }),
  )

  constructor(private readonly props: ObjWosProps) {
    super()
  }

  get mayDelete(): boolean {
    return !this.props.config?.disable_delete && hasRight(this.user.permissions, 'PPM_WRK', 'D')
  }

  override start(): void {
    void this.pages.search()
    this.onEnd(onWorkOrderChange(this.follow))
  }

  setStatus(status: string): Promise<void> {
    this.status = status
    return this.pages.search()
  }

  toggleSelf(): Promise<void> {
    if (this.maySwitchSelf) this.isSelf = !this.isSelf
    return this.pages.search()
  }

  async add(): Promise<void> {
    await addWorkOrder({ breakdown: this.props.breakdown, parentObj: this.props.formData })
  }

  async open(wo: WorkOrder): Promise<void> {
    await openDialog(() => import('./WorkOrderDialog.vue'), { wo }, { size: 'lg', ignoresOutsideClick: true })
  }

  async dissociate(wo: WorkOrder): Promise<void> {
    const question = fill(LANG.DISSOCIATE_QUESTION, { name: this.props.formData.Name })
    if (!(await askQuestion({ heading: wo.Name, lines: [question], okLabel: LANG.DISSOCIATE, isDangerous: true })))
      return
    const body = { ...this.props.formData, workorder_uuid: wo.uuid }
    if (await this.sendWrite(`dissociate ${wo.uuid}`, () => WorkOrderService.disassociateWoFromAsset(body)))
      this.drop(wo)
  }

  async deleteWo(wo: WorkOrder): Promise<void> {
    if (!(await warningDelete(wo))) return
    if (await this.sendWrite(`delete ${wo.uuid}`, () => WorkOrderService.deleteWorkOrder(wo)))
      notifyWorkOrderListeners({ what: 'deleted', wo })
  }

  private follow({ what, wo, asset }: WorkOrderNews): void {
    const row = this.pages.rows.find((row) => row.wo.uuid === wo.uuid)
    if (what === 'added' || what === 'moved') void this.pages.search()
    else if (what === 'deleted') this.drop(wo)
    else if (row) Object.assign(row, { wo, as: asset === undefined ? row.as : asset })
  }

  private drop({ uuid }: WorkOrder): void {
    this.pages.rows = this.pages.rows.filter(({ wo }) => wo.uuid !== uuid)
    this.pages.noteRemovedRow()
  }

  private getPage(page_no: number): Promise<unknown> {
    const { formData, breakdown = false, config } = this.props
    const query = { breakdown, Status: this.status, page_no }
    const own = this.isSelf && { user_id: this.user.id }
    if (config?.parent_type === 'TEAM')
      return WorkOrderService.getWorkOrderByTeam({ team_uuid: formData.uuid, ...query })
    if (config?.parent_type === 'LOCATION') {
      const ofLocation = { location_uuid: formData.uuid, ...query }
      return own
        ? WorkOrderService.getAssignedWorkOrderByLocation({ ...ofLocation, ...own })
        : WorkOrderService.getWorkOrderByLocation(ofLocation)
    }
    const ofAsset = { asset_uuid: formData.uuid, ...query }
    return own
      ? WorkOrderService.getAssignedWorkOrderByAsset({ ...ofAsset, ...own })
      : WorkOrderService.getWorkOrderByAsset(ofAsset)
  }
}

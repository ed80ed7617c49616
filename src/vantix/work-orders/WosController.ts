import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { hasRight } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { Pages } from '@/common/ui/lists/Pages'
import { WorkOrderService } from '../api/WorkOrderService'
import type { PPMNode } from '../records/node'
import type { WorkOrder, WorkOrderRow } from '../records/workOrder'
import { warningDelete } from '../frame/warningDelete'
import { openAddWorkOrderDialog } from './adding/openAddWorkOrderDialog'
import { notifyWorkOrderListeners, onWorkOrderChange, type WorkOrderChange } from './workOrderChanges'

export interface ObjectWorkOrdersProps {
  /** The asset, location or team. */
  formData: PPMNode
  breakdown?: boolean
  /** If `parent_type` is missing, the object is an asset. */
  config?: { parent_type?: 'LOCATION' | 'TEAM'; disable_detach?: boolean; disable_delete?: boolean }
}

/** The work orders of one asset, location or team, loaded in pages of five. */
export class WosController extends Controller {
  private readonly user = getSignedInUser()
  readonly canToggleSelfAssignedOnly = this.user.role !== 'groundstaff'
  readonly canAdd = hasRight(this.user.permissions, 'PPM_WRK', 'C')
  isSelfAssignedOnly = !this.canToggleSelfAssignedOnly
  status = 'OPEN'
  readonly pages = this.addController(
    new Pages<WorkOrderRow>((_, page) => this.requestPage(page), { size: 5, append: true, key: ({ wo }) => wo.uuid }),
  )

  constructor(private readonly props: ObjectWorkOrdersProps) {
    super()
  }

  get canDelete(): boolean {
    return !this.props.config?.disable_delete && hasRight(this.user.permissions, 'PPM_WRK', 'D')
  }

  override start(): void {
    void this.pages.search()
    this.onEnd(onWorkOrderChange(this.updateAfterChange))
  }

  filterByStatus(status: string): Promise<void> {
    this.status = status
    return this.pages.search()
  }

  toggleSelfAssignedOnly(): Promise<void> {
    if (this.canToggleSelfAssignedOnly) this.isSelfAssignedOnly = !this.isSelfAssignedOnly
    return this.pages.search()
  }

  async addWorkOrder(): Promise<void> {
    await openAddWorkOrderDialog({ breakdown: this.props.breakdown, parentObj: this.props.formData })
  }

  async openWorkOrder(wo: WorkOrder): Promise<void> {
    await openDialog(() => import('./WorkOrderDialog.vue'), { wo }, { size: 'lg', ignoresOutsideClick: true })
  }

  async dissociateWorkOrder(wo: WorkOrder): Promise<void> {
    const question = insertValues(LANG.DISSOCIATE_QUESTION, { name: this.props.formData.Name })
    if (!(await openPrompt({ heading: wo.Name, lines: [question], okLabel: LANG.DISSOCIATE, isDangerous: true })))
      return
    const body = { ...this.props.formData, workorder_uuid: wo.uuid }
    if (await this.sendWrite(`dissociate ${wo.uuid}`, () => WorkOrderService.disassociateWoFromAsset(body)))
      this.removeRow(wo)
  }

  async deleteWorkOrder(wo: WorkOrder): Promise<void> {
    if (!(await warningDelete(wo))) return
    if (await this.sendWrite(`delete ${wo.uuid}`, () => WorkOrderService.deleteWorkOrder(wo)))
      notifyWorkOrderListeners({ action: 'deleted', wo })
  }

  private updateAfterChange({ action, wo, asset }: WorkOrderChange): void {
    const row = this.pages.rows.find((row) => row.wo.uuid === wo.uuid)
    if (action === 'added' || action === 'moved') void this.pages.search()
    else if (action === 'deleted') this.removeRow(wo)
    else if (row) Object.assign(row, { wo, as: asset === undefined ? row.as : asset })
  }

  private removeRow({ uuid }: WorkOrder): void {
    this.pages.rows = this.pages.rows.filter(({ wo }) => wo.uuid !== uuid)
    this.pages.countRemovedRow()
  }

  private requestPage(page_no: number): Promise<unknown> {
    const { formData, breakdown = false, config } = this.props
    const query = { breakdown, Status: this.status, page_no }
    const assigneeQuery = this.isSelfAssignedOnly && { user_id: this.user.id }
    if (config?.parent_type === 'TEAM')
      return WorkOrderService.getWorkOrderByTeam({ team_uuid: formData.uuid, ...query })
    if (config?.parent_type === 'LOCATION') {
      const locationQuery = { location_uuid: formData.uuid, ...query }
      return assigneeQuery
        ? WorkOrderService.getAssignedWorkOrderByLocation({ ...locationQuery, ...assigneeQuery })
        : WorkOrderService.getWorkOrderByLocation(locationQuery)
    }
    const assetQuery = { asset_uuid: formData.uuid, ...query }
    return assigneeQuery
      ? WorkOrderService.getAssignedWorkOrderByAsset({ ...assetQuery, ...assigneeQuery })
      : WorkOrderService.getWorkOrderByAsset(assetQuery)
  }
}

import { Controller } from '@/common/screen/Controller'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { PartsService, WorkOrderPurchaseService } from '../api/PartsService'
import type { Part, PurchaseOrder, WorkOrderPart } from '../records/procurement'
import type { RecordEditor } from '../viewer/RecordEditor'
import { EditableList } from './EditableList'
import { openPartPicker } from './openPartPicker'

/** A work order's parts and purchase orders. `ProcurementButtons` and `ProcurementLists` share this controller. */
export class Procurement extends Controller {
  readonly woParts = this.addController(
    new EditableList<WorkOrderPart>({
      requestRows: () => PartsService.getPartsAssociatedWithWo({ wo_uuid: this.wo_uuid }),
      updateRow: PartsService.updateAssocPart,
      deleteRow: PartsService.deletePart,
    }),
  )
  readonly purchaseOrders = this.addController(
    new EditableList<PurchaseOrder>({
      requestRows: () => WorkOrderPurchaseService.getPoByWo({ wo_uuid: this.wo_uuid }),
      updateRow: WorkOrderPurchaseService.updatePo,
      deleteRow: WorkOrderPurchaseService.deletePo,
    }),
  )

  constructor(private readonly wo_uuid: string) {
    super()
  }

  choosePart(): Promise<unknown> {
    return openPartPicker(this.addPart)
  }

  addPart(part?: Part) {
    return this.woParts.addRow(() => PartsService.addPartToWo({ ...part, qty: 1, wo_uuid: this.wo_uuid }))
  }

  async createPurchaseOrder(): Promise<void> {
    const order = await this.purchaseOrders.addRow(() => WorkOrderPurchaseService.createPO({ wo_uuid: this.wo_uuid }))
    if (order) await this.openPurchaseOrder(order)
  }

  async openPurchaseOrder(order: RecordEditor<PurchaseOrder>): Promise<void> {
    await openDialog(() => import('./PurchaseOrderView.vue'), { order }, { size: 'lg' })
  }
}

import { Controller } from '@/common/screen/Controller'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { PartsService, WoOrderService } from '../api/PartsService'
import type { Part, WoOrder, WoPart } from '../records/procurement'
import type { RecordEditor } from '../viewer/RecordEditor'
import { EditedRows } from './EditedRows'
import { pickPart } from './pickPart'

/** The parts and purchase orders of one work order, shared by its buttons and its two lists. */
export class Procurement extends Controller {
  readonly woParts = this.addController(
    new EditedRows<WoPart>({
      read: () => PartsService.getPartsAssociatedWithWo({ wo_uuid: this.wo_uuid }),
      update: PartsService.updateAssocPart,
      remove: PartsService.deletePart,
    }),
  )
  readonly orders = this.addController(
    new EditedRows<WoOrder>({
      read: () => WoOrderService.getPoByWo({ wo_uuid: this.wo_uuid }),
      update: WoOrderService.updatePo,
      remove: WoOrderService.deletePo,
    }),
  )

  constructor(private readonly wo_uuid: string) {
    super()
  }

  choosePart(): Promise<unknown> {
    return pickPart(this.addPart)
  }

  addPart(part?: Part) {
    return this.woParts.add(() => PartsService.addPartToWo({ ...part, qty: 1, wo_uuid: this.wo_uuid }))
  }

  async startOrder(): Promise<void> {
    const order = await this.orders.add(() => WoOrderService.createPO({ wo_uuid: this.wo_uuid }))
    if (order) await this.openOrder(order)
  }

  async openOrder(order: RecordEditor<WoOrder>): Promise<void> {
    await openDialog(() => import('./PurchaseOrderView.vue'), { order }, { size: 'lg' })
  }
}

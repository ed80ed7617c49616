import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { Controller } from '@/common/screen/Controller'
import { PartsService, WoOrderService } from '../api/PartsService'
import type { Part, WoOrderItem } from '../records/procurement'
import type { Edits, RecordEditor } from '../viewer/RecordEditor'
import { EditedRows } from './EditedRows'
import { pickPart } from './pickPart'

const totalOf = ({ qty, price }: { qty?: Amount; price?: Amount }) =>
  sumAmounts([parseAmount(qty) * parseAmount(price)])

/** Somebody else may have changed the other factor. */
const withTotal = (item: WoOrderItem) => ({ ...item, total: totalOf(item) })

/** The items of one of a work order's purchase orders. */
export class PurchaseOrderViewController extends Controller {
  readonly items = this.addController(
    new EditedRows<WoOrderItem>({
      read: () => WoOrderService.getPartsByPo({ po_uuid: this.po_uuid }),
      update: (item) => PartsService.updateAssocPart(withTotal(item)),
      remove: PartsService.deletePart,
    }),
  )

  constructor(private readonly po_uuid: string) {
    super()
  }

  get total(): number {
    return sumAmounts(this.items.value?.map(({ values }) => values.total) ?? [])
  }

  async editItem(item: RecordEditor<WoOrderItem>, edits: Edits<WoOrderItem>): Promise<boolean> {
    item.edit({ ...edits, total: totalOf({ ...item.values, ...edits }) })
    const isSaved = await item.save()
    if (isSaved) item.record = withTotal(item.record)
    return isSaved
  }

  chooseItem(): Promise<unknown> {
    return pickPart(this.addItem)
  }

  addItem(part?: Part) {
    const total = part?.price == null ? null : parseAmount(part.price)
    return this.items.add(() => PartsService.addItemToPo({ ...part, po_uuid: this.po_uuid, qty: 1, total }))
  }
}

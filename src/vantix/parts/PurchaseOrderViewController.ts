import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { Controller } from '@/common/screen/Controller'
import { PartsService, WorkOrderPurchaseService } from '../api/PartsService'
import type { Part, PurchaseOrderItem } from '../records/procurement'
import type { Edits, RecordEditor } from '../viewer/RecordEditor'
import { EditableList } from './EditableList'
import { openPartPicker } from './openPartPicker'

const getItemTotal = ({ qty, price }: { qty?: Amount; price?: Amount }) =>
  sumAmounts([parseAmount(qty) * parseAmount(price)])

/** Before a save, changes that other people have saved are merged into `item`. So the total is calculated again. */
const withUpdatedTotal = (item: PurchaseOrderItem) => ({ ...item, total: getItemTotal(item) })

export class PurchaseOrderViewController extends Controller {
  readonly items = this.addController(
    new EditableList<PurchaseOrderItem>({
      requestRows: () => WorkOrderPurchaseService.getPartsByPo({ po_uuid: this.po_uuid }),
      updateRow: (item) => PartsService.updateAssocPart(withUpdatedTotal(item)),
      deleteRow: PartsService.deletePart,
    }),
  )

  constructor(private readonly po_uuid: string) {
    super()
  }

  get total(): number {
    return sumAmounts(this.items.rows?.map(({ values }) => values.total) ?? [])
  }

  async editItem(item: RecordEditor<PurchaseOrderItem>, edits: Edits<PurchaseOrderItem>): Promise<boolean> {
    item.addEdits({ ...edits, total: getItemTotal({ ...item.values, ...edits }) })
    const isSaved = await item.save()
    if (isSaved) item.record = withUpdatedTotal(item.record)
    return isSaved
  }

  chooseItem(): Promise<unknown> {
    return openPartPicker(this.addItem)
  }

  addItem(part?: Part) {
    const total = part?.price == null ? null : parseAmount(part.price)
    return this.items.addRow(() => PartsService.addItemToPo({ ...part, po_uuid: this.po_uuid, qty: 1, total }))
  }
}

import { today } from '@/common/format/dates'
import { amount, sum } from '@/common/format/money'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { passes } from '@/common/ui/inputs/checks'
import { ItemService } from '../api/ItemService'
import { StockService } from '../api/StockService'
import { countTotals } from '../lines/amounts'
import { checkDate, followDay } from '../lines/dateWindow'
import { Lines, withoutLastDigit, type FilledLine, type Refusal } from '../lines/Lines'
import { MOVEMENT_REPORT } from '../lines/movementReport'
import { entryChoice, warehouseEntries } from '../lookups/itemLists'
import { reasons } from '../lookups/lists'
import { NodeList } from '../lookups/NodeList'
import { defaultWarehouse } from '../lookups/warehouses'
import { stockOf, type ItemEntry } from '../records/item'
import type { AdjustedLine, Adjustment } from '../records/transaction'

const NO_TYPE: Refusal = { text: LANG.SELECT_ADJUST_TYPE_FIRST, quantity: 0, as: 'alert' }

const oneEntry = (warehouse_id: string, item_uuid: string) =>
  new NodeList(
    `entry ${warehouse_id} ${item_uuid}`,
    () => ItemService.getWarehouseItem({ warehouse_id, item_uuid }),
    entryChoice,
  )

/** Corrects what the default warehouse is recorded to hold. */
export class AddAdjustmentController extends Controller {
  date = today()
  type?: Adjustment['type']
  reason?: string
  readonly entries: NodeList<ItemEntry>
  readonly lines: Lines<ItemEntry> = this.has(
    new Lines<ItemEntry>({
      // None while the list reloads, since the quantities that were read earlier may be out of date.
      items: () => (this.entries.loading ? [] : this.entries.rows),
      choiceOf: entryChoice,
      mayRepeat: true,
      limit: (line, quantity) => quantity > 0 && this.refusalOf(line, quantity),
    }),
  )
  private readonly warehouse_id = defaultWarehouse()!.uuid

  constructor(private readonly only?: ItemEntry) {
    super()
    this.entries = only ? oneEntry(this.warehouse_id, only.item.uuid) : warehouseEntries()
    if (only) this.lines.resetItemList([{ item: only }])
  }

  override start(): void {
    this.onEnd(followDay(this))
    void reasons.need()
    void this.entries.reload()
  }

  get totals() {
    const lines = this.lines.filled.map(this.lineOf)
    return { ...countTotals(lines), 'Total Value': sum(lines.map(({ Value }) => Value)) }
  }

  lineOf({ item: entry, Quantity = 0 }: FilledLine<ItemEntry>): AdjustedLine {
    const { _ID, uuid, Name, 'Purchase Price': price } = entry.item
    const fresh = this.entries.loading ? undefined : this.entries.find(uuid)
    const Available = stockOf(fresh ?? entry, this.warehouse_id) ?? 0
    const updated = sum([Available, this.type === 'reduce' ? -Quantity : Quantity])
    const Value = sum([amount(price) * Quantity])
    return { _ID, item_id: uuid, item_uuid: uuid, Name, Quantity, Available, 'Updated Quantity': updated, Value }
  }

  /** Undefined: a check failed or the service refused, and the form stays as it is. */
  async adjustStock(): Promise<Adjustment | undefined> {
    const { type, warehouse_id } = this
    if (!passes([checkDate(this.date), [!type, NO_TYPE.text, 'type'], ...this.lines.checks]) || !type) return undefined
    const body = () => {
      const line_items = this.lines.filled.map(this.lineOf)
      return { Date: this.date, type, Reason: this.reason, line_items, ...this.totals, warehouse_id }
    }
    const write = type === 'add' ? StockService.adjustStockAdd : StockService.adjustStockReduce
    const accepted = (reply: ApiReply) => isSuccess(reply) && (type === 'add' || Boolean(reply.data))
    const report = { ...MOVEMENT_REPORT, accepted, first: this.isStillHeld }
    return (await this.send('save', () => write(body()), report)) && body()
  }

  /** Somebody else may have moved some since the list was read. */
  private async isStillHeld(): Promise<boolean> {
    await this.entries.renewed()
    return passes(this.lines.checks)
  }

  /** An item may stand on several lines, which together cannot take more than there is. */
  private refusalOf(line: FilledLine<ItemEntry>, quantity: number): Refusal | false {
    if (!this.type) return NO_TYPE
    if (this.type === 'add') return false
    const isTwin = ({ key, item }: typeof line) => key !== line.key && item.item.uuid === line.item.item.uuid
    const taken = sum(this.lines.filled.filter(isTwin).map(({ Quantity }) => Quantity))
    const isTooLarge = (wanted: number) => sum([taken, wanted]) > this.lineOf(line).Available
    const text = LANG.ADJUST_ABOVE_AVAILABILITY
    return isTooLarge(quantity) && { text, quantity: withoutLastDigit(quantity, isTooLarge), as: 'alert' }
  }
}

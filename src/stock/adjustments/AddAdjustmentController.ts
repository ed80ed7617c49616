import { today } from '@/common/format/dates'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { ItemService } from '../api/ItemService'
import { StockService } from '../api/StockService'
import { getCountTotals } from '../lines/amounts'
import { checkDate, updateDateOnNewDay } from '../lines/dateWindow'
import { DocumentLines, withoutLastDigit, type FilledLine, type Refusal } from '../lines/Lines'
import { MOVEMENT_REPORT } from '../lines/movementReport'
import { toEntryChoice, getWarehouseEntries } from '../lookups/itemLists'
import { reasons } from '../lookups/lists'
import { NodeLookUp } from '../lookups/NodeList'
import { defaultWarehouse } from '../lookups/warehouses'
import { getStock, type ItemEntry } from '../records/item'
import type { AdjustedLine, Adjustment } from '../records/transaction'

const NO_TYPE: Refusal = { text: LANG.SELECT_ADJUST_TYPE_FIRST, quantity: 0, as: 'alert' }

const oneEntry = (warehouse_id: string, item_uuid: string) =>
  new NodeLookUp(
    `entry ${warehouse_id} ${item_uuid}`,
    () => ItemService.getWarehouseItem({ warehouse_id, item_uuid }),
    toEntryChoice,
  )

/** Corrects what the default warehouse is recorded to hold. */
export class AddAdjustmentController extends Controller {
  date = today()
  type?: Adjustment['type']
  reason?: string
  readonly entries: NodeLookUp<ItemEntry>
  readonly lines: DocumentLines<ItemEntry> = this.addController(
    new DocumentLines<ItemEntry>({
      // None while the list reloads, since the quantities that were read earlier may be out of date.
      items: () => (this.entries.loading ? [] : this.entries.rows),
      choiceOf: toEntryChoice,
      mayRepeat: true,
      limit: (line, quantity) => quantity > 0 && this.refusalOf(line, quantity),
    }),
  )
  private readonly warehouse_id = defaultWarehouse()!.uuid

  constructor(private readonly only?: ItemEntry) {
    super()
    this.entries = only ? oneEntry(this.warehouse_id, only.item.uuid) : getWarehouseEntries()
    if (only) this.lines.resetItemList([{ item: only }])
  }

  override start(): void {
    this.onEnd(updateDateOnNewDay(this))
    void reasons.loadIfNeeded()
    void this.entries.reload()
  }

  get totals() {
    const lines = this.lines.filledRows.map(this.lineOf)
    return { ...getCountTotals(lines), 'Total Value': sumAmounts(lines.map(({ Value }) => Value)) }
  }

  lineOf({ item: entry, Quantity = 0 }: FilledLine<ItemEntry>): AdjustedLine {
    const { _ID, uuid, Name, 'Purchase Price': price } = entry.item
    const fresh = this.entries.loading ? undefined : this.entries.findByUuid(uuid)
    const Available = getStock(fresh ?? entry, this.warehouse_id) ?? 0
    const updated = sumAmounts([Available, this.type === 'reduce' ? -Quantity : Quantity])
    const Value = sumAmounts([parseAmount(price) * Quantity])
    return { _ID, item_id: uuid, item_uuid: uuid, Name, Quantity, Available, 'Updated Quantity': updated, Value }
  }

  /** Undefined: a check failed or the service refused, and the form stays as it is. */
  async adjustStock(): Promise<Adjustment | undefined> {
    const { type, warehouse_id } = this
    if (!validateForm([checkDate(this.date), [!type, NO_TYPE.text, 'type'], ...this.lines.lineChecks]) || !type)
      return undefined
    const body = () => {
      const line_items = this.lines.filledRows.map(this.lineOf)
      return { Date: this.date, type, Reason: this.reason, line_items, ...this.totals, warehouse_id }
    }
    const write = type === 'add' ? StockService.adjustStockAdd : StockService.adjustStockReduce
    const isAccepted = (reply: ApiReply) => isSuccess(reply) && (type === 'add' || Boolean(reply.data))
    const report = { ...MOVEMENT_REPORT, isAccepted, beforeRequest: this.isStillHeld }
    return (await this.sendWrite('save', () => write(body()), report)) && body()
  }

  /** Somebody else may have moved some since the list was read. */
  private async isStillHeld(): Promise<boolean> {
    await this.entries.loadLatest()
    return validateForm(this.lines.lineChecks)
  }

  /** An item may stand on several lines, which together cannot take more than there is. */
  private refusalOf(line: FilledLine<ItemEntry>, quantity: number): Refusal | false {
    if (!this.type) return NO_TYPE
    if (this.type === 'add') return false
    const isTwin = ({ key, item }: typeof line) => key !== line.key && item.item.uuid === line.item.item.uuid
    const taken = sumAmounts(this.lines.filledRows.filter(isTwin).map(({ Quantity }) => Quantity))
    const isTooLarge = (wanted: number) => sumAmounts([taken, wanted]) > this.lineOf(line).Available
    const text = LANG.ADJUST_ABOVE_AVAILABILITY
    return isTooLarge(quantity) && { text, quantity: withoutLastDigit(quantity, isTooLarge), as: 'alert' }
  }
}

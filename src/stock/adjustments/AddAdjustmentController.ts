import { today } from '@/common/format/dates'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { ItemService } from '../api/ItemService'
import { StockService } from '../api/StockService'
import { calculateQuantityTotals } from '../lines/amounts'
import { createDateCheck, updateDateOnNewDay } from '../lines/dateWindow'
import { DocumentLines, removeLastDigit, type FilledLine, type QuantityProblem } from '../lines/DocumentLines'
import { MOVEMENT_SEND_OPTIONS } from '../lines/movementOptions'
import { toStockItemChoice, getWarehouseItemList } from '../lookups/itemLists'
import { reasons } from '../lookups/lists'
import { ChoiceList } from '../lookups/ChoiceList'
import { defaultWarehouse } from '../lookups/warehouses'
import { getStockQuantity, type StockItem } from '../records/item'
import type { AdjustedLine, Adjustment } from '../records/transaction'

const TYPE_MISSING: QuantityProblem = {
  text: LANG.SELECT_ADJUST_TYPE_FIRST,
  correctedQuantity: 0,
  messageType: 'alert',
}

const createSingleItemList = (warehouse_id: string, item_uuid: string) =>
  new ChoiceList(
    `entry ${warehouse_id} ${item_uuid}`,
    () => ItemService.getWarehouseItem({ warehouse_id, item_uuid }),
    toStockItemChoice,
  )

/** The form of a new adjustment. It corrects the recorded stock of the default warehouse. */
export class AddAdjustmentController extends Controller {
  date = today()
  type?: Adjustment['type']
  reason?: string
  readonly stockItems: ChoiceList<StockItem>
  readonly lines: DocumentLines<StockItem> = this.addController(
    new DocumentLines<StockItem>({
      // No choices while the list is reloaded, because the old quantities may be out of date.
      getItems: () => (this.stockItems.loading ? [] : this.stockItems.rows),
      toChoice: toStockItemChoice,
      allowsRepeats: true,
      checkQuantity: (line, quantity) => quantity > 0 && this.checkQuantity(line, quantity),
    }),
  )
  private readonly warehouse_id = defaultWarehouse()!.uuid

  constructor(private readonly onlyItem?: StockItem) {
    super()
    this.stockItems = onlyItem ? createSingleItemList(this.warehouse_id, onlyItem.item.uuid) : getWarehouseItemList()
    if (onlyItem) this.lines.resetItemList([{ item: onlyItem }])
  }

  override start(): void {
    this.onEnd(updateDateOnNewDay(this))
    void reasons.loadIfNeeded()
    void this.stockItems.reload()
  }

  get totals() {
    const lines = this.lines.filledRows.map(this.toAdjustedLine)
    return { ...calculateQuantityTotals(lines), 'Total Value': sumAmounts(lines.map(({ Value }) => Value)) }
  }

  toAdjustedLine({ item: stockItem, Quantity = 0 }: FilledLine<StockItem>): AdjustedLine {
    const { _ID, uuid, Name, 'Purchase Price': price } = stockItem.item
    const latest = this.stockItems.loading ? undefined : this.stockItems.findByUuid(uuid)
    const Available = getStockQuantity(latest ?? stockItem, this.warehouse_id) ?? 0
    const updatedQuantity = sumAmounts([Available, this.type === 'reduce' ? -Quantity : Quantity])
    const Value = sumAmounts([parseAmount(price) * Quantity])
    return {
      _ID,
      item_id: uuid,
      item_uuid: uuid,
      Name,
      Quantity,
      Available,
      'Updated Quantity': updatedQuantity,
      Value,
    }
  }

  /** Returns undefined if a check failed or the service refused. The form then keeps its content. */
  async adjustStock(): Promise<Adjustment | undefined> {
    const { type, warehouse_id } = this
    if (
      !validateForm([createDateCheck(this.date), [!type, TYPE_MISSING.text, 'type'], ...this.lines.lineChecks]) ||
      !type
    )
      return undefined
    const createAdjustment = () => {
      const line_items = this.lines.filledRows.map(this.toAdjustedLine)
      return { Date: this.date, type, Reason: this.reason, line_items, ...this.totals, warehouse_id }
    }
    const write = type === 'add' ? StockService.adjustStockAdd : StockService.adjustStockReduce
    const isAccepted = (reply: ApiReply) => isSuccess(reply) && (type === 'add' || Boolean(reply.data))
    const sendOptions = { ...MOVEMENT_SEND_OPTIONS, isAccepted, beforeRequest: this.validateWithLatestStock }
    return (await this.sendWrite('save', () => write(createAdjustment()), sendOptions)) && createAdjustment()
  }

  /** Loads the stock again before saving, because another person may have changed it since the list was loaded. */
  private async validateWithLatestStock(): Promise<boolean> {
    await this.stockItems.loadLatest()
    return validateForm(this.lines.lineChecks)
  }

  /** The same item can be on several lines. Together they must not remove more than the available stock. */
  private checkQuantity(line: FilledLine<StockItem>, quantity: number): QuantityProblem | false {
    if (!this.type) return TYPE_MISSING
    if (this.type === 'add') return false
    const isOtherLineOfItem = ({ key, item }: typeof line) => key !== line.key && item.item.uuid === line.item.item.uuid
    const otherLinesQuantity = sumAmounts(
      this.lines.filledRows.filter(isOtherLineOfItem).map(({ Quantity }) => Quantity),
    )
    const isTooLarge = (wanted: number) =>
      sumAmounts([otherLinesQuantity, wanted]) > this.toAdjustedLine(line).Available
    const text = LANG.ADJUST_ABOVE_AVAILABILITY
    return (
      isTooLarge(quantity) && { text, correctedQuantity: removeLastDigit(quantity, isTooLarge), messageType: 'alert' }
    )
  }
}

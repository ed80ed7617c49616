import { today } from '@/common/format/dates'
import { sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { ItemService } from '../api/ItemService'
import { StockService } from '../api/StockService'
import { showWarning } from '../lines/showWarning'
import { updateDateOnNewDay } from '../lines/dateWindow'
import { DocumentLines, type FilledLine, type QuantityProblem } from '../lines/DocumentLines'
import { MOVEMENT_SEND_OPTIONS } from '../lines/movementOptions'
import { toStockItemChoice } from '../lookups/itemLists'
import { reasons } from '../lookups/lists'
import { ChoiceList } from '../lookups/ChoiceList'
import { warehouses } from '../lookups/warehouses'
import type { StockItem } from '../records/item'
import type { Transfer } from '../records/transaction'
import { WarehouseStocks } from './WarehouseStocks'

const ABOVE_AVAILABLE: QuantityProblem = {
  text: LANG.QUANTITY_ABOVE_AVAILABLE,
  correctedQuantity: 0,
  messageType: 'error',
}

const getItemUuid = ({ item }: FilledLine<StockItem>) => item.item.uuid

export class StockTransferController extends Controller {
  date = today()
  source?: string
  destination?: string
  reason?: string
  readonly lines: DocumentLines<StockItem> = this.addController(
    new DocumentLines<StockItem>({
      getItems: () => this.stockItems?.rows ?? [],
      toChoice: toStockItemChoice,
      allowsRepeats: true,
      checkQuantity: this.checkQuantity,
    }),
  )
  private readonly sourceStocks = this.addController(new WarehouseStocks(() => this.source, this.getItemUuids))
  private readonly destinationStocks = this.addController(
    new WarehouseStocks(() => this.destination, this.getItemUuids),
  )

  constructor(
    private readonly goTo: (path: string) => unknown,
    /**
     * An item for the first line of an empty form. It is filled in when a source warehouse with this item is chosen.
     */
    private readonly presetItemUuid?: unknown,
  ) {
    super()
  }

  override start(): void {
    this.onEnd(updateDateOnNewDay(this))
    void warehouses.loadIfNeeded()
    void reasons.loadIfNeeded()
    this.sourceStocks.start()
    this.destinationStocks.start()
  }

  get stockItems(): ChoiceList<StockItem> | undefined {
    const warehouse_id = this.source
    if (!warehouse_id) return undefined
    return new ChoiceList(
      `items ${warehouse_id}`,
      () => ItemService.getAllItemByWarehouse({ warehouse_id }),
      toStockItemChoice,
    )
  }

  toTransferLine(row: FilledLine<StockItem>): Transfer['line_items'][number] {
    const { _ID, uuid, Name } = row.item.item
    const stocks = {
      sourceStock: this.sourceStocks.getStockQuantity(uuid),
      destinationStock: this.destinationStocks.getStockQuantity(uuid),
    }
    return { _ID, item_id: uuid, item_uuid: uuid, Name, Quantity: row.Quantity ?? 0, ...stocks }
  }

  async setWarehouses(source: string | undefined, destination: string | undefined): Promise<void> {
    const isSame = source && source === destination
    const isNewSource = source !== this.source
    if (isSame) void showWarning(LANG.SAME_WAREHOUSE_ON_BOTH_SIDES)
    Object.assign(this, { source, destination: isSame ? undefined : destination })
    if (isNewSource) await this.getWarehouseItems()
  }

  switchWarehouse(): Promise<void> {
    return this.setWarehouses(this.destination, this.source)
  }

  async transferStock(): Promise<void> {
    const { date, source, destination, reason } = this
    if (!source || !destination || !reason) return void showWarning(LANG.SELECT_REASON_SOURCE_DESTINATION)
    const validateWithLatestStock = async () => {
      await Promise.all([this.sourceStocks.reloadAndWait(), this.destinationStocks.reloadAndWait()])
      return validateForm([[!date, LANG.FILL_IN_THIS_FIELD, 'Date'], ...this.lines.lineChecks])
    }
    const sendTransfer = () => {
      const line_items = this.lines.filledRows.map(this.toTransferLine)
      return StockService.transferStock({ Date: date, source, destination, Reason: reason, line_items })
    }
    if (
      !(await this.sendWrite('save', sendTransfer, {
        ...MOVEMENT_SEND_OPTIONS,
        beforeRequest: validateWithLatestStock,
      }))
    )
      return
    this.clearFormData()
    this.goTo('/items')
  }

  clearFormData(): void {
    Object.assign(this, { date: today(), source: undefined, destination: undefined, reason: undefined })
    this.lines.resetItemList()
  }

  private async getWarehouseItems(): Promise<void> {
    await this.stockItems?.reload()
    const item = this.presetItemUuid ? this.stockItems?.findByUuid(this.presetItemUuid) : undefined
    if (item && !this.lines.filledRows.length) this.lines.resetItemList([{ item }])
  }

  private getItemUuids(): string[] {
    return this.lines.filledRows.map(getItemUuid)
  }

  /** The same item can be on several lines, which share its stock in the source warehouse. */
  private checkQuantity(row: FilledLine<StockItem>): QuantityProblem | undefined {
    const totalQuantity = sumAmounts(
      this.lines.filledRows.filter((line) => getItemUuid(line) === getItemUuid(row)).map(({ Quantity }) => Quantity),
    )
    return row.Quantity && totalQuantity > (this.sourceStocks.getStockQuantity(getItemUuid(row)) ?? Infinity)
      ? ABOVE_AVAILABLE
      : undefined
  }
}

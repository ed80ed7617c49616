import { today } from '@/common/format/dates'
import { sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { ItemService } from '../api/ItemService'
import { StockService } from '../api/StockService'
import { showWarning } from '../lines/alertBox'
import { updateDateOnNewDay } from '../lines/dateWindow'
import { DocumentLines, type FilledLine, type Refusal } from '../lines/Lines'
import { MOVEMENT_REPORT } from '../lines/movementReport'
import { toEntryChoice } from '../lookups/itemLists'
import { reasons } from '../lookups/lists'
import { NodeLookUp } from '../lookups/NodeList'
import { warehouses } from '../lookups/warehouses'
import type { ItemEntry } from '../records/item'
import type { Transfer } from '../records/transaction'
import { WarehouseStocks } from './WarehouseStocks'

const TOO_MANY: Refusal = { text: LANG.QUANTITY_ABOVE_AVAILABLE, quantity: 0, as: 'error' }

const uuidOf = ({ item }: FilledLine<ItemEntry>) => item.item.uuid

/** Goods that move from one warehouse to another. */
export class StockTransferController extends Controller {
  date = today()
  source?: string
  destination?: string
  reason?: string
  readonly lines: DocumentLines<ItemEntry> = this.addController(
    new DocumentLines<ItemEntry>({
      items: () => this.entries?.rows ?? [],
      choiceOf: toEntryChoice,
      mayRepeat: true,
      limit: this.checkQuantity,
    }),
  )
  private readonly atSource = this.addController(new WarehouseStocks(() => this.source, this.itemUuids))
  private readonly atDestination = this.addController(new WarehouseStocks(() => this.destination, this.itemUuids))

  constructor(
    private readonly go: (path: string) => unknown,
    /** The uuid of an item to begin with, once a source that holds it is chosen. */
    private readonly preset?: unknown,
  ) {
    super()
  }

  override start(): void {
    this.onEnd(updateDateOnNewDay(this))
    void warehouses.loadIfNeeded()
    void reasons.loadIfNeeded()
    this.atSource.start()
    this.atDestination.start()
  }

  /** The source's items. */
  get entries(): NodeLookUp<ItemEntry> | undefined {
    const warehouse_id = this.source
    if (!warehouse_id) return undefined
    return new NodeLookUp(
      `items ${warehouse_id}`,
      () => ItemService.getAllItemByWarehouse({ warehouse_id }),
      toEntryChoice,
    )
  }

  lineOf(row: FilledLine<ItemEntry>): Transfer['line_items'][number] {
    const { _ID, uuid, Name } = row.item.item
    const stocks = { sourceStock: this.atSource.of(uuid), destinationStock: this.atDestination.of(uuid) }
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
    const first = async () => {
      await Promise.all([this.atSource.renewed(), this.atDestination.renewed()])
      return validateForm([[!date, LANG.FILL_IN_THIS_FIELD, 'Date'], ...this.lines.lineChecks])
    }
    const store = () => {
      const line_items = this.lines.filledRows.map(this.lineOf)
      return StockService.transferStock({ Date: date, source, destination, Reason: reason, line_items })
    }
    if (!(await this.sendWrite('save', store, { ...MOVEMENT_REPORT, beforeRequest: first }))) return
    this.clearFormData()
    this.go('/items')
  }

  clearFormData(): void {
    Object.assign(this, { date: today(), source: undefined, destination: undefined, reason: undefined })
    this.lines.resetItemList()
  }

  private async getWarehouseItems(): Promise<void> {
    await this.entries?.reload()
    const item = this.preset ? this.entries?.findByUuid(this.preset) : undefined
    if (item && !this.lines.filledRows.length) this.lines.resetItemList([{ item }])
  }

  private itemUuids(): string[] {
    return this.lines.filledRows.map(uuidOf)
  }

  /** An item may stand on several lines, which share its stock. */
  private checkQuantity(row: FilledLine<ItemEntry>): Refusal | undefined {
    const wanted = sumAmounts(
      this.lines.filledRows.filter((line) => uuidOf(line) === uuidOf(row)).map(({ Quantity }) => Quantity),
    )
    return row.Quantity && wanted > (this.atSource.of(uuidOf(row)) ?? Infinity) ? TOO_MANY : undefined
  }
}

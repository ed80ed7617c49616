import { today } from '@/common/format/dates'
import { sum } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { passes } from '@/common/ui/inputs/checks'
import { ItemService } from '../api/ItemService'
import { StockService } from '../api/StockService'
import { alertBox } from '../lines/alertBox'
import { followDay } from '../lines/dateWindow'
import { Lines, type FilledLine, type Refusal } from '../lines/Lines'
import { MOVEMENT_REPORT } from '../lines/movementReport'
import { entryChoice } from '../lookups/itemLists'
import { reasons } from '../lookups/lists'
import { NodeList } from '../lookups/NodeList'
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
  readonly lines: Lines<ItemEntry> = this.has(
    new Lines<ItemEntry>({
      items: () => this.entries?.rows ?? [],
      choiceOf: entryChoice,
      mayRepeat: true,
      limit: this.checkQuantity,
    }),
  )
  private readonly atSource = this.has(new WarehouseStocks(() => this.source, this.itemUuids))
  private readonly atDestination = this.has(new WarehouseStocks(() => this.destination, this.itemUuids))

  constructor(
    private readonly go: (path: string) => unknown,
    /** The uuid of an item to begin with, once a source that holds it is chosen. */
    private readonly preset?: unknown,
  ) {
    super()
  }

  override start(): void {
    this.onEnd(followDay(this))
    void warehouses.need()
    void reasons.need()
    this.atSource.start()
    this.atDestination.start()
  }

  /** The source's items. */
  get entries(): NodeList<ItemEntry> | undefined {
    const warehouse_id = this.source
    if (!warehouse_id) return undefined
    return new NodeList(`items ${warehouse_id}`, () => ItemService.getAllItemByWarehouse({ warehouse_id }), entryChoice)
  }

  lineOf(row: FilledLine<ItemEntry>): Transfer['line_items'][number] {
    const { _ID, uuid, Name } = row.item.item
    const stocks = { sourceStock: this.atSource.of(uuid), destinationStock: this.atDestination.of(uuid) }
    return { _ID, item_id: uuid, item_uuid: uuid, Name, Quantity: row.Quantity ?? 0, ...stocks }
  }

  async setWarehouses(source: string | undefined, destination: string | undefined): Promise<void> {
    const isSame = source && source === destination
    const isNewSource = source !== this.source
    if (isSame) void alertBox(LANG.SAME_WAREHOUSE_ON_BOTH_SIDES)
    Object.assign(this, { source, destination: isSame ? undefined : destination })
    if (isNewSource) await this.getWarehouseItems()
  }

  switchWarehouse(): Promise<void> {
    return this.setWarehouses(this.destination, this.source)
  }

  async transferStock(): Promise<void> {
    const { date, source, destination, reason } = this
    if (!source || !destination || !reason) return void alertBox(LANG.SELECT_REASON_SOURCE_DESTINATION)
    const first = async () => {
      await Promise.all([this.atSource.renewed(), this.atDestination.renewed()])
      return passes([[!date, LANG.FILL_IN_THIS_FIELD, 'Date'], ...this.lines.checks])
    }
    const store = () => {
      const line_items = this.lines.filled.map(this.lineOf)
      return StockService.transferStock({ Date: date, source, destination, Reason: reason, line_items })
    }
    if (!(await this.send('save', store, { ...MOVEMENT_REPORT, first }))) return
    this.clearFormData()
    this.go('/items')
  }

  clearFormData(): void {
    Object.assign(this, { date: today(), source: undefined, destination: undefined, reason: undefined })
    this.lines.resetItemList()
  }

  private async getWarehouseItems(): Promise<void> {
    await this.entries?.reload()
    const item = this.preset ? this.entries?.find(this.preset) : undefined
    if (item && !this.lines.filled.length) this.lines.resetItemList([{ item }])
  }

  private itemUuids(): string[] {
    return this.lines.filled.map(uuidOf)
  }

  /** An item may stand on several lines, which share its stock. */
  private checkQuantity(row: FilledLine<ItemEntry>): Refusal | undefined {
    const wanted = sum(this.lines.filled.filter((line) => uuidOf(line) === uuidOf(row)).map(({ Quantity }) => Quantity))
    return row.Quantity && wanted > (this.atSource.of(uuidOf(row)) ?? Infinity) ? TOO_MANY : undefined
  }
}

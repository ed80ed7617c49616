import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'

export interface StockItem {
  id: number
  sale_rate: Amount
  /** In stock. */
  qty: Amount
  gst?: Amount
  /** Its lots, in the order in which they are used. */
  data?: { qty: Amount }[]
}

export interface OrderRow {
  itemObj?: StockItem
  item_id?: number
  unit_price?: Amount
  qty?: Amount
  error?: string
  message?: string
}

const priceOf = ({ unit_price, qty }: OrderRow) => parseAmount(unit_price) * parseAmount(qty)

const taxOf = (row: OrderRow) => (priceOf(row) * parseAmount(row.itemObj?.gst)) / 100

/** The rows and totals of the materials for a complaint. No view shows it: no service offers its items or takes it. */
export class MaterialOrder {
  readonly items: OrderRow[] = [{}]
  tax_type?: string

  pushToPurObj(): void {
    this.items.push({})
  }

  spliceItemObj(index: number): void {
    this.items.splice(index, 1)
  }

  onSelect(item: StockItem | undefined, index: number): void {
    const row = this.items[index]
    if (!item || !row) return
    const isShort = parseAmount(row.qty) > parseAmount(item.qty)
    const error = isShort ? `${LANG.NOT_ENOUGH_QUANTITY_TO_SELL_ONLY} ${item.qty} ${LANG.LEFT}` : ''
    const message = isShort ? '' : lotsUsedUp(item, parseAmount(row.qty))
    Object.assign(row, { itemObj: item, item_id: item.id, unit_price: item.sale_rate, error, message })
  }

  calculateTotal() {
    const rows = this.items.filter(priceOf)
    const [tot_amt, tax] = [sumAmounts(rows.map(priceOf)), sumAmounts(rows.map(taxOf))]
    const igst = this.tax_type === 'igst' ? tax : 0
    const half = (tax - igst) / 2
    const counts = { tot_qty: sumAmounts(rows.map(({ qty }) => qty)), total_item: this.items.length }
    return { tot_amt, tax, total: sumAmounts([tot_amt, tax]), igst, cgst: half, sgst: half, ...counts }
  }

  /** True when something is missing. */
  validateItems(): boolean {
    return this.items.some(({ qty, item_id }) => !parseAmount(qty) || !item_id)
  }
}

function lotsUsedUp({ data = [] }: StockItem, wanted: number): string {
  let message = ''
  for (const { qty } of data) {
    if (parseAmount(qty) >= wanted) continue
    wanted = sumAmounts([wanted, -parseAmount(qty)])
    message += ` ${qty} ${LANG.FROM_LOT} ${wanted},`
  }
  return message
}

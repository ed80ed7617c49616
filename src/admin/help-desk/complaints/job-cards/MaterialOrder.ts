import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'

export interface StockItem {
  id: number
  sale_rate: Amount
  /** The quantity in stock. */
  qty: Amount
  gst?: Amount
  /** The batches (lots) of this item in stock, in the order in which they are used. */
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

const calculatePrice = ({ unit_price, qty }: OrderRow) => parseAmount(unit_price) * parseAmount(qty)

const calculateTax = (row: OrderRow) => (calculatePrice(row) * parseAmount(row.itemObj?.gst)) / 100

/** An order of materials for a complaint. Unused, because no service sends the items or accepts the order. */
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
    const exceedsStock = parseAmount(row.qty) > parseAmount(item.qty)
    const error = exceedsStock ? `${LANG.NOT_ENOUGH_QUANTITY_TO_SELL_ONLY} ${item.qty} ${LANG.LEFT}` : ''
    const message = exceedsStock ? '' : describeInsufficientLots(item, parseAmount(row.qty))
    Object.assign(row, { itemObj: item, item_id: item.id, unit_price: item.sale_rate, error, message })
  }

  calculateTotal() {
    const rows = this.items.filter(calculatePrice)
    const [tot_amt, tax] = [sumAmounts(rows.map(calculatePrice)), sumAmounts(rows.map(calculateTax))]
    const igst = this.tax_type === 'igst' ? tax : 0
    const halfTax = (tax - igst) / 2
    const counts = { tot_qty: sumAmounts(rows.map(({ qty }) => qty)), total_item: this.items.length }
    return { tot_amt, tax, total: sumAmounts([tot_amt, tax]), igst, cgst: halfTax, sgst: halfTax, ...counts }
  }

  /** Returns true if a row has no item or no quantity. */
  validateItems(): boolean {
    return this.items.some(({ qty, item_id }) => !parseAmount(qty) || !item_id)
  }
}

function describeInsufficientLots({ data = [] }: StockItem, quantityStillNeeded: number): string {
  let message = ''
  for (const { qty } of data) {
    if (parseAmount(qty) >= quantityStillNeeded) continue
    quantityStillNeeded = sumAmounts([quantityStillNeeded, -parseAmount(qty)])
    message += ` ${qty} ${LANG.FROM_LOT} ${quantityStillNeeded},`
  }
  return message
}

// The sums of receipts and issues.
import { amount, money, round, sum } from '@/common/format/money'
import type { ItemEntry } from '../records/item'
import type { PricedLine, PricedTotals } from '../records/transaction'

export type RateOf = (tax: string | 0) => number

export function pricedLine(
  { item: entry, Quantity = 0 }: { item: ItemEntry; Quantity?: number },
  price: 'Purchase Price' | 'Sales Price',
  rateOf: RateOf,
): PricedLine {
  const { uuid: item_uuid, Name } = entry.item
  const Price = amount(entry.item[price])
  const Tax = entry.tax?.[0]?.uuid ?? 0
  const Amount = round((Price + (Price * rateOf(Tax)) / 100) * Quantity)
  return { item_uuid, Name, Quantity, Price, Tax, 'Total Price': sum([Price * Quantity]), Amount, Return: 0 }
}

/** The two totals that every document has. */
export const countTotals = (lines: readonly { Quantity?: number }[]) => ({
  'Total Item': lines.length,
  'Total Quantity': sum(lines.map(({ Quantity }) => Quantity)),
})

export function pricedTotals(lines: readonly PricedLine[]): PricedTotals {
  const price = sum(lines.map((line) => line['Total Price']))
  const total = sum(lines.map((line) => line.Amount))
  const tax = money(sum([total, -price]), { grouped: false })
  return { ...countTotals(lines), 'Total Price': price, 'Total Tax': tax, 'Total Amount': total }
}

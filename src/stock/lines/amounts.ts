// The sums of receipts and issues.
import { parseAmount, formatMoney, roundAmount, sumAmounts } from '@/common/format/money'
import type { ItemEntry } from '../records/item'
import type { PricedLine, PricedTotals } from '../records/transaction'

export type RateOf = (tax: string | 0) => number

export function createPricedLine(
  { item: entry, Quantity = 0 }: { item: ItemEntry; Quantity?: number },
  price: 'Purchase Price' | 'Sales Price',
  rateOf: RateOf,
): PricedLine {
  const { uuid: item_uuid, Name } = entry.item
  const Price = parseAmount(entry.item[price])
  const Tax = entry.tax?.[0]?.uuid ?? 0
  const Amount = roundAmount((Price + (Price * rateOf(Tax)) / 100) * Quantity)
  return { item_uuid, Name, Quantity, Price, Tax, 'Total Price': sumAmounts([Price * Quantity]), Amount, Return: 0 }
}

/** The two totals that every document has. */
export const getCountTotals = (lines: readonly { Quantity?: number }[]) => ({
  'Total Item': lines.length,
  'Total Quantity': sumAmounts(lines.map(({ Quantity }) => Quantity)),
})

export function getPricedTotals(lines: readonly PricedLine[]): PricedTotals {
  const price = sumAmounts(lines.map((line) => line['Total Price']))
  const total = sumAmounts(lines.map((line) => line.Amount))
  const tax = formatMoney(sumAmounts([total, -price]), { grouped: false })
  return { ...getCountTotals(lines), 'Total Price': price, 'Total Tax': tax, 'Total Amount': total }
}

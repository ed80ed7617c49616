// The prices and totals of goods that enter or leave the stock.
import { parseAmount, formatMoney, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
import type { StockItem } from '../records/item'
import type { PricedLine, PricedTotals } from '../records/transaction'

export type GetTaxRate = (tax: string | 0) => number

export function createPricedLine(
  { item: stockItem, Quantity = 0 }: { item: StockItem; Quantity?: number },
  price: Amount,
  getTaxRate: GetTaxRate,
): PricedLine {
  const { uuid: item_uuid, Name } = stockItem.item
  const Price = parseAmount(price)
  const Tax = stockItem.tax?.[0]?.uuid ?? 0
  const Amount = roundAmount((Price + (Price * getTaxRate(Tax)) / 100) * Quantity)
  return { item_uuid, Name, Quantity, Price, Tax, 'Total Price': sumAmounts([Price * Quantity]), Amount, Return: 0 }
}

export const calculateQuantityTotals = (lines: readonly { Quantity?: number }[]) => ({
  'Total Item': lines.length,
  'Total Quantity': sumAmounts(lines.map(({ Quantity }) => Quantity)),
})

export function calculatePricedTotals(lines: readonly PricedLine[]): PricedTotals {
  const price = sumAmounts(lines.map((line) => line['Total Price']))
  const total = sumAmounts(lines.map((line) => line.Amount))
  const tax = formatMoney(sumAmounts([total, -price]), { grouped: false })
  return { ...calculateQuantityTotals(lines), 'Total Price': price, 'Total Tax': tax, 'Total Amount': total }
}

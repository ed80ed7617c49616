// The sums of requests and orders.
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { getCountTotals } from '@/stock/lines/amounts'
import type { PurchaseLine } from '../records/document'

/** Rounds as the stored documents were rounded, by the exact binary value: 1.005 gives 1, where `round` gives 1.01. */
export const roundToTwoDecimals = (value: Amount) => Number(parseAmount(value).toFixed(2))

/** The discount comes off before the tax is added. Both are in per cent. */
export function calculateLineAmount(quantity: number, price: number, taxPercent = 0, discountPercent = 0): number {
  const fullAmount = quantity * price
  const discountedAmount = fullAmount - (fullAmount * discountPercent) / 100
  return roundToTwoDecimals(discountedAmount + (discountedAmount * taxPercent) / 100)
}

export const calculateTotals = (lines: readonly (PurchaseLine & { Quantity: number })[]) => ({
  ...getCountTotals(lines),
  'Total Amount': sumAmounts(lines.map((line) => line.Amount)).toFixed(2),
})

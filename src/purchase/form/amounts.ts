import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { calculateQuantityTotals } from '@/stock/lines/amounts'
import type { PurchaseLine } from '../records/document'

/** Rounds 1.005 to 1, like the amounts in stored documents. Don't use `roundAmount` here, because it returns 1.01. */
export const roundToTwoDecimals = (value: Amount) => Number(parseAmount(value).toFixed(2))

export function calculateLineAmount(quantity: number, price: number, taxPercent = 0, discountPercent = 0): number {
  const fullAmount = quantity * price
  const discountedAmount = fullAmount - (fullAmount * discountPercent) / 100
  return roundToTwoDecimals(discountedAmount + (discountedAmount * taxPercent) / 100)
}

export const calculateTotals = (lines: readonly (PurchaseLine & { Quantity: number })[]) => ({
  ...calculateQuantityTotals(lines),
  'Total Amount': sumAmounts(lines.map((line) => line.Amount)).toFixed(2),
})

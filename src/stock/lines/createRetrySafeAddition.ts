import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'

/**
 * Returns a function that adds `quantity` to a stored count. If a write is repeated because its response was lost, the
 * count may already contain the quantity. The function then adds nothing.
 */
export function createRetrySafeAddition(quantity: number): (count: Amount) => number {
  let newCount: number | undefined
  return (count) => (newCount = parseAmount(count) === newCount ? newCount : sumAmounts([count, quantity]))
}

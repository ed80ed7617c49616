import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'

/** Adds `quantity` to a stored count in one write, whose first try may have got through though its answer was lost. */
export function createOneTimeAddition(quantity: number): (count: Amount) => number {
  let added: number | undefined
  return (count) => (added = parseAmount(count) === added ? added : sumAmounts([count, quantity]))
}

import { expect, test } from 'vitest'
import type { PricedLine } from '../records/transaction'
import { calculateTaxPercent } from './order'

test.each([
  ['a tax', 118, 100, 18],
  ['a tax', '40.01', '38.1', 5],
  ['a tax', 10.25, 10, 3],
  ['a tax', 0, 0, 0],
  [0, 118, 100, 0],
])('a line with %s, an amount of %s and a price of %s shows %i per cent', (Tax, Amount, price, percent) => {
  expect(calculateTaxPercent({ Tax, Amount, 'Total Price': price } as PricedLine)).toBe(percent)
})

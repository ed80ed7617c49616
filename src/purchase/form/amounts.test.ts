import { expect, test } from 'vitest'
import { calculateLineAmount, roundToTwoDecimals, calculateTotals } from './amounts'

test.each([
  [3, 10, 18, 10, 31.86],
  [3, 10, 18, 0, 35.4],
  [3, 10, 0, 10, 27],
  [3, 0, 18, 0, 0],
  [0.5, 0.25, 0, 0, 0.13],
])('%d at %d with tax %d and discount %d make %d', (quantity, price, rate, discount, expected) => {
  expect(calculateLineAmount(quantity, price, rate, discount)).toBe(expected)
})

test('prices round by their exact value, and the total is a text of two decimals', () => {
  expect([12.345, 1.005, '12.7', undefined].map(roundToTwoDecimals)).toEqual([12.35, 1, 12.7, 0])
  expect(calculateTotals([0.1, 0.2].map((Amount) => ({ Quantity: Amount, Amount })))).toEqual({
    'Total Item': 2,
    'Total Quantity': 0.3,
    'Total Amount': '0.30',
  })
})

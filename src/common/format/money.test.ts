import { expect, test } from 'vitest'
import { formatMoney, roundAmount, sumAmounts, type Amount, type MoneyFormat } from './money'

test.each<[Amount[], number]>([
  [[0.1, '0.2'], 0.3],
  [['1,200.75', null, '', undefined, 'n/a'], 1200.75],
  [[1.1, 2.2, -3.3], 0],
  [Array(10_000).fill('899999.99'), 8_999_999_900],
])('sum %# is exact', (values, total) => expect(sumAmounts(values)).toBe(total))

test.each<[Amount, number, number]>([
  [1.005, 2, 1.01],
  ['-1.005', 2, -1.01],
  [1.0049, 2, 1],
  [-2.5, 0, -3],
  [8.3455, 3, 8.346],
  [-0.004, 2, 0],
])('%s to %i decimals is %d', (value, decimals, rounded) => expect(roundAmount(value, decimals)).toBe(rounded))

test.each<[Amount, MoneyFormat, string]>([
  ['1234.5', {}, '1,234.50'],
  [999_999.995, {}, '1,000,000.00'],
  [-1234.5, { symbol: '₹' }, '-₹1,234.50'],
  [1234.56789, { decimals: 4 }, '1,234.5679'],
  [1234.5, { decimals: 0, grouped: false }, '1235'],
  [-0.001, {}, '0.00'],
])('%s with %j reads %s', (value, format, text) => expect(formatMoney(value, format)).toBe(text))

import { expect, test } from 'vitest'
import { formatDate, formatRelativeTime, parseServerTime } from './dates'

test.each([
  ['2024-01-05', 'DD-MMM-YYYY', '05-Jan-2024'],
  ['2024-03-09 00:07:00', 'ddd D MMMM YY, h:mm A', 'Sat 9 March 24, 12:07 AM'],
  [parseServerTime('2024-12-31 19:00:00'), 'YYYY-MM-DD HH:mm:ss', '2025-01-01 00:30:00'],
  [parseServerTime('2024-12-31'), 'YYYYMM DD HH', '202412 31 00'],
  ['2024-03-09 15:07:00', 'EEE d MMM yy, h:mm a', 'Sat 9 Mar 24, 3:07 PM'],
  ['2024-03-09 15:07:00', "yyyy-MM-dd'T'HH:mm [daily]", '2024-03-09T15:07 daily'],
  ['0000-00-00 00:00:00', 'YYYY', ''],
])('%s as %s', (when, pattern, text) => {
  expect(formatDate(when, pattern)).toBe(text)
})

test.each(['Do MMM', 'YYY', 'mediumDate'])('the pattern %s is refused, with or without a date', (pattern) => {
  for (const when of ['2024-01-05', null]) expect(() => formatDate(when, pattern)).toThrow('unknown token')
})

test('relative times use the unit that people would use', () => {
  const inMinutes = (minutes: number) => formatRelativeTime(Date.now() + minutes * 60_000)
  expect([-5, 50, -23 * 60].map(inMinutes)).toEqual(['5 minutes ago', 'in 1 hour', '1 day ago'])
})

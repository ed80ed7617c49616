import { expect, test } from 'vitest'
import { dateToISO, decorate, timestamp } from './display'

test('ten digits are seconds, as a number or as text; any others are milliseconds', () => {
  const years = [1_750_000_000, '1750000000', '1750000000000', 175_000_000].map((time) => timestamp(time, 'YYYY'))
  expect(years).toEqual(['2025', '2025', '2025', '1970'])
})

test("a service's time is UTC, a client's is local", () => {
  expect(dateToISO('2026-03-01 10:00:00')).toBe('2026-03-01T10:00:00.000Z')
  expect(dateToISO('2026-03-01 10:00:00', true)).toBe(new Date(2026, 2, 1, 10).toISOString())
  expect(dateToISO('0000-00-00 00:00:00')).toBeUndefined()
})

test('converts keys to labels', () => {
  expect(['_created_by', '_ID', 'due_date_time'].map(decorate)).toEqual(['Created by', 'Id', 'Due date_time'])
})

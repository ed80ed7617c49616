import { DAY, HOUR, timestamp } from '@demo/core/sampleHelpers'
import { expect, test } from 'vitest'
import { getDaysOverdue, formatDuration } from './wording'

test.each([
  [2 * DAY + 3 * HOUR + 300_000, '2 day(s) 3 hr(s) 5 min(s)'],
  [DAY + HOUR + 60_000, '1 day 1 hr 1 min'],
  [5 * HOUR + 59_000, '5 hr(s)'],
])('%i ms are %s', (span, text) => expect(formatDuration(span)).toBe(text))

test('the number of overdue days no longer grows when a complaint is finished', () => {
  const times = { created_at: timestamp(-9.5 * DAY), updated_at: timestamp(-6 * DAY) }
  const complaint = { id: 1, com_no: '1', complaint_type: 1, sla: 3, ...times }
  expect(['Open', 'Closed'].map((status) => getDaysOverdue({ ...complaint, status }))).toEqual([7, 1])
})

import { DAY, HOUR, stamp } from '@demo/core/sample'
import { expect, test } from 'vitest'
import { beyond, duration } from './wording'

test.each([
  [2 * DAY + 3 * HOUR + 300_000, '2 day(s) 3 hr(s) 5 min(s)'],
  [DAY + HOUR + 60_000, '1 day 1 hr 1 min'],
  [5 * HOUR + 59_000, '5 hr(s)'],
])('%i ms are %s', (span, text) => expect(duration(span)).toBe(text))

test('a complaint stops growing late once it is over', () => {
  const times = { created_at: stamp(-9.5 * DAY), updated_at: stamp(-6 * DAY) }
  const complaint = { id: 1, com_no: '1', complaint_type: 1, sla: 3, ...times }
  expect(['Open', 'Closed'].map((status) => beyond({ ...complaint, status }))).toEqual([7, 1])
})

import { expect, test, vi } from 'vitest'
import { formatDueDate, describeDueDate } from './dueDateTexts'

test.each([
  ['2026-02-27', 'Due 3 days ago'],
  ['2026-03-01', 'Due yesterday'],
  ['2026-03-02', 'Due today'],
  ['2026-03-03', 'Due tomorrow'],
  ['2026-03-04', 'Due in 2 days'],
  ['2026-03-02 20:00:00', 'Due 3 hours ago'],
  ['', 'Cant evaluate'],
  [null, 'Cant evaluate'],
])('on the evening of 2 March, the due date "%s" is shown as "%s"', (due, text) => {
  vi.useFakeTimers({ now: new Date(2026, 2, 2, 23) })
  expect([describeDueDate(due), Boolean(formatDueDate(due))]).toEqual([text, Boolean(due)])
})

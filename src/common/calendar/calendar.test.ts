import { expect, test } from 'vitest'
import { assignEventsToDays } from './calendarEvents'
import { CalendarPeriod } from './CalendarPeriod'

test('events are loaded after each move, and after a change of view that shows days not loaded yet', () => {
  const asked: string[] = []
  const period: CalendarPeriod = new CalendarPeriod(() => asked.push(Object.values(period.days).join(' ')))
  period.showView('month', '2024-01-31')
  period.movePeriod(1)
  period.showView('day')
  period.showView('week')
  period.movePeriod(-1)
  period.showView('year')
  period.showView('month')
  expect(asked).toEqual([
    '2024-01-01 2024-01-31',
    '2024-02-01 2024-02-29',
    '2024-01-28 2024-02-03',
    '2024-01-21 2024-01-27',
    '2024-01-01 2024-12-31',
  ])
})

test('a full day also counts the events that are not drawn', () => {
  const events = [
    { title: 'timed', startsAt: '2024-03-02 09:00:00' },
    { title: 'lasting', startsAt: '2023-01-01', endsAt: '2024-03-02' },
    { title: 'first', startsAt: '2024-03-01' },
    { title: 'outside', startsAt: '2024-03-04' },
    { title: 'undated', startsAt: '' },
  ].map((event) => ({ ...event, colour: '' }))
  const { drawnEvents, days } = assignEventsToDays(events, { from: '2024-03-01', to: '2024-03-03' }, 1)
  expect(drawnEvents.map(({ title }) => title)).toEqual(['timed', 'first'])
  expect([...days.values()].map(({ events: dayEvents }) => dayEvents.length)).toEqual([2, 2, 0])
})

import type { IconNode } from 'lucide'
import { addnoofdays, getYMD } from '../format/calendarDays'
import type { Days } from './CalendarPeriod'

export interface CalendarEvent {
  title: string
  /** "YYYY-MM-DD", optionally with a time. */
  startsAt: string
  /** The last day of an event that lasts several days. */
  endsAt?: string
  /** Must be dark enough for white text. */
  colour: string
  /** The meaning of the colour, for people who can't see it. */
  status?: string
  icon?: IconNode
  /** `detail` is a second line below the title. `hint` is added to the tooltip. */
  detail?: string
  hint?: string
}

export const getNextDay = (day: string) => getYMD(addnoofdays(day, 1))

/**
 * Returns all events by day, and the events that the grid draws. A year can have a hundred thousand events, so at most
 * `maxDrawnEventsPerDay` events are drawn on each day. An event of several days is drawn only if each of its days has space.
 */
export function assignEventsToDays<Event extends CalendarEvent>(
  events: readonly Event[],
  { from, to }: Days,
  maxDrawnEventsPerDay: number,
) {
  const days = new Map<string, { events: Event[]; drawnEventCount: number }>()
  for (let day = from; day <= to; day = getNextDay(day)) days.set(day, { events: [], drawnEventCount: 0 })
  const dates = [...days.keys()]

  const drawnEvents = events.filter((event) => {
    const [firstDay, lastDay] = [event.startsAt.slice(0, 10), event.endsAt?.slice(0, 10)]
    const eventDays = lastDay ? dates.filter((day) => firstDay <= day && day <= lastDay) : [firstDay]
    const dayEntries = eventDays.flatMap((day) => days.get(day) ?? [])
    const hasRoom = dayEntries.length > 0 && dayEntries.every((entry) => entry.drawnEventCount < maxDrawnEventsPerDay)
    for (const entry of dayEntries) {
      entry.events.push(event)
      if (hasRoom) entry.drawnEventCount++
    }
    return hasRoom
  })
  return { drawnEvents, days }
}

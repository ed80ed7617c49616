import type { IconNode } from 'lucide'
import { addnoofdays, getYMD } from '../format/calendarDays'
import type { Days } from './CalendarPeriod'

export interface CalendarEvent {
  title: string
  /** "YYYY-MM-DD", or with a time. */
  startsAt: string
  /** The last day of one that lasts. */
  endsAt?: string
  /** Dark enough for white text. */
  colour: string
  /** What the colour says, for whoever can't see it. */
  status?: string
  icon?: IconNode
  /** A second line, and the tooltip. */
  detail?: string
  hint?: string
}

export const dayAfter = (day: string) => getYMD(addnoofdays(day, 1))

/**
 * A year can hold a hundred thousand events, and the grid can draw a few hundred. So each day takes `limit` of them,
 * and counts the rest. One that lasts is drawn only when all its days have room.
 */
export function spreadOver<Event extends CalendarEvent>(events: readonly Event[], { from, to }: Days, limit: number) {
  const days = new Map<string, { all: Event[]; drawn: number }>()
  for (let day = from; day <= to; day = dayAfter(day)) days.set(day, { all: [], drawn: 0 })
  const dates = [...days.keys()]

  const drawn = events.filter((event) => {
    const [first, last] = [event.startsAt.slice(0, 10), event.endsAt?.slice(0, 10)]
    const covered = last ? dates.filter((day) => first <= day && day <= last) : [first]
    const places = covered.flatMap((day) => days.get(day) ?? [])
    const fits = places.length > 0 && places.every((place) => place.drawn < limit)
    for (const place of places) {
      place.all.push(event)
      if (fits) place.drawn++
    }
    return fits
  })
  return { drawn, days }
}

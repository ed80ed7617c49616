// Seven days of a facility's timetable, with what is known of each slot.
import { addnoofdays, getYMD } from '@/common/format/calendarDays'
import { currentTimestamp } from '@/common/format/dates'
import { isCancelled, toTheMinute, type Booking } from '../booking'
import type { Facility } from '../facility'
import { dayfilter, showslot, type Hours } from '../timetable'

/** "unknown" until the bookings have arrived. */
export type SlotState = 'free' | 'taken' | 'closed' | 'past' | 'unknown'

export interface Day {
  date: string
  /** Why nothing can be booked on this date. */
  reason?: string
  slots: { slot: string; state: SlotState }[]
}

export function weekOf(facility: Facility, first: string, bookings?: readonly Booking[]): Day[] {
  const held = bookings?.filter((booking) => !isCancelled(booking))
  return Array.from({ length: 7 }, (_, offset) => {
    const day = addnoofdays(first, offset)!
    const date = getYMD(day)
    const closed = facility.no_availability_days?.find((entry) => getYMD(entry.date) === date)
    const slots = dayfilter(facility.slot, day.getDay()).map((row) => ({
      slot: showslot(row),
      state: closed ? ('closed' as const) : stateOf(date, row, held),
    }))
    return { date, reason: closed?.r, slots }
  })
}

function stateOf(date: string, row: Hours, held?: readonly Booking[]): SlotState {
  const [from, to] = [`${date} ${row.from}`, `${date} ${row.to}`]
  if (to < currentTimestamp()) return 'past'
  if (!held) return 'unknown'
  const overlaps = ({ booking_from, booking_to }: Booking) =>
    toTheMinute(booking_from) < to && toTheMinute(booking_to) > from
  return held.some(overlaps) ? 'taken' : 'free'
}

import type { Booking } from '@/admin/facilities/bookings/booking'
import type { Facility } from '@/admin/facilities/bookings/facility'
import { dayFromToday, nthInCycle, times } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'
import { getSamplePhotoUrl } from '../files/routes'

export type StoredBooking = Required<Booking>

function createTimetable(days: number[], slots: string) {
  const hrs = slots.split(' ').map((slot) => ({ from: slot.slice(0, 5), to: slot.slice(6) }))
  return Object.fromEntries(days.map((weekday) => [weekday, { avl: true, hrs }]))
}

export const facilities = lakeviewOnly((): Facility[] => [
  {
    id: 1,
    type: 'AMENITY',
    name: 'Tennis Court',
    address: 'Behind tower B',
    description: 'A floodlit hard court. Bring your own rackets.',
    slot: createTimetable([0, 1, 2, 3, 4, 5, 6], '06:00-07:00 07:00-08:00 17:00-18:00 18:00-19:00 19:00-20:00'),
    no_availability_days: [{ date: dayFromToday(4), r: 'The court is being resurfaced' }],
    rules: { is_prepaid: 0, tc_lbl: 'Non-marking shoes only.' },
    data: { rates: { method: 'per_slot', rate: '150' } },
    image: [getSamplePhotoUrl('Tennis Court')],
    icon: getSamplePhotoUrl('Tennis'),
  },
  {
    id: 2,
    type: 'AMENITY',
    name: 'Club House',
    address: 'Central lawn',
    description: 'A hall for 120 guests, with a pantry.',
    slot: createTimetable([0, 3, 4, 5, 6], '10:00-14:00 18:00-22:30'),
    rules: { is_prepaid: '1', tc_lbl: 'No music after 22:00.' },
    data: { rates: { method: 'per_slot', rate: 2500 } },
    image: [getSamplePhotoUrl('Club House')],
  },
  {
    id: 3,
    type: 'AMENITY',
    name: 'Guest Suite',
    address: 'Tower D, ground floor',
    description: 'Two beds and a bath, for the guests of residents.',
    no_availability_days: [{ date: dayFromToday(9), r: 'Pest control' }],
    rules: { max_hour_per_booking: '72' },
    availability_days: '["0","1","2","3","4","5","6"]',
  },
  { id: 4, type: 'AMENITY', name: 'Barbecue Deck', address: 'Lakeside', description: 'Two grills and a long table.' },
])

export const bookings = lakeviewOnly((): StoredBooking[] => {
  const createTimes = (days: number, slot: string) => slot.split('-').map((time) => `${dayFromToday(days)} ${time}:00`)
  const daysToSaturday = 6 - new Date().getDay() || 7
  const rows: [facility: number, user: number, times: string[], cancelledFor?: string][] = [
    ...times(6, (n): [number, number, string[]] => [
      1,
      nthInCycle([4, 104, 131, 162], n),
      createTimes(nthInCycle([1, 1, 2, 3, 5, 6], n), nthInCycle(['18:00-19:00', '06:00-07:00', '19:00-20:00'], n)),
    ]),
    [1, 118, createTimes(2, '07:00-08:00'), 'Out of town'],
    [2, 140, createTimes(daysToSaturday, '18:00-22:30')],
    [3, 4, [`${dayFromToday(2)} 14:00:00`, `${dayFromToday(4)} 11:00:00`]],
  ]
  return rows.map(([location_id, user_id, [from, to], remarks], n) => ({
    id: n + 1,
    location_id,
    user_id: String(user_id),
    booking_from: from!,
    booking_to: to!,
    status: remarks ? 'CANCELLED' : 'BOOKED',
    remarks: remarks ?? null,
  }))
})

import type { Facility } from '@/admin/facilities/bookings/facility'
import { stringifyFields } from '../core/crudHandlers'
import { findById, removeRow } from '../core/records'
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { HOUR, nextId } from '../core/sampleHelpers'
import { bookings, facilities, type StoredBooking } from './records'

const JSON_FIELDS = ['slot', 'no_availability_days', 'rules', 'data'] as const

const toFacilityRow = (facility: Facility) => ({
  image: null,
  icon: null,
  slot: 'null',
  ...stringifyFields(facility, JSON_FIELDS),
})

function parseFacility(id: number, body: AnyRecord): Facility {
  const { type, name, address, description, icon, availability_days, availability_slot } = body
  const parsedFields = Object.fromEntries(
    JSON_FIELDS.map((field) => [field, JSON.parse(body[field] ?? 'null') ?? undefined]),
  )
  const image = JSON.parse(body.file ?? body.image ?? 'null')
  return { id, type, name, address, description, icon, image, availability_days, availability_slot, ...parsedFields }
}

const findFacility = (site: Site, id: unknown) => findById(facilities(site), id)

const getActiveBookings = (site: Site, id: number) =>
  bookings(site).filter(({ location_id, status }) => location_id === id && status === 'BOOKED')

/** Returns the reason if the facility can't be booked for this period. The times have the format "YYYY-MM-DD HH:mm". */
function getRefusalReason(site: Site, id: unknown, from: string, to: string): string | undefined {
  const facility = findFacility(site, id)
  if (!facility) return 'ERBK14'
  if (from >= to) return 'ERBK04'
  const closedDay = facility.no_availability_days?.find(({ date }) => date! >= from.slice(0, 10) && date! <= to)
  if (closedDay) return closedDay.r
  const maxHours = Number(facility.rules?.max_hour_per_booking)
  if (maxHours && Date.parse(to) - Date.parse(from) > maxHours * HOUR)
    return `A booking may last ${maxHours} hours at most.`
  const overlaps = (booking: StoredBooking) => booking.booking_from < to && booking.booking_to > `${from}:00`
  return getActiveBookings(site, facility.id).some(overlaps) ? 'ERBK03' : undefined
}

const createBookingList =
  (field: 'location_id' | 'user_id'): Handler =>
  ({ params: { id, date } }, site) => {
    const isOnDate = (row: StoredBooking) => !date || (row.booking_from.slice(0, 10) <= date && row.booking_to >= date)
    const rows = bookings(site).filter((row) => String(row[field]) === id && isOnDate(row))
    return success(rows.sort((one, other) => one.booking_from.localeCompare(other.booking_from)))
  }

export const bookingRoutes: Routes = {
  'GET main/:society/locations': (_, site) => success(facilities(site).map(toFacilityRow)),
  'GET main/:society/:id/location': ({ params }, site) => {
    const facility = findFacility(site, params.id)
    return facility ? success([toFacilityRow(facility)]) : refusal('ERBK14')
  },
  'POST main/:society/addLocation': ({ body }, site) => {
    facilities(site).push(parseFacility(nextId(facilities(site)), body))
    return success(undefined, 'The facility has been added.')
  },
  'POST main/:society/editBooking': ({ body }, site) => {
    const facility = findFacility(site, body.location_id)
    if (!facility) return refusal('ERBK14')
    Object.assign(facility, parseFacility(facility.id, body))
    return success(undefined, 'Updated.')
  },
  'POST main/:society/deleteLocation': ({ body }, site) => {
    const facility = findFacility(site, body.location_id)
    if (!facility) return refusal('ERBK13')
    if (getActiveBookings(site, facility.id).length) return refusal('ERBK15')
    removeRow(facilities(site), facility)
    return success(undefined, 'Deleted.')
  },

  'GET main/:society/:id/bookings': createBookingList('location_id'),
  'GET main/:society/:id/bookings/:date': createBookingList('location_id'),
  'GET main/:society/:id/userbookings': createBookingList('user_id'),
  'GET main/:society/:id/userbookings/:date': createBookingList('user_id'),
  'GET main/:society/:id/bookedslots': ({ params, query }, site) => {
    const reason = getRefusalReason(site, params.id, query.from, query.to)
    return reason ? refusal(reason) : success([])
  },
  'POST main/:society/:user/bookLocation': ({ params, body }, site) => {
    const reason = getRefusalReason(site, body.location_id, body.booking_from, body.booking_to)
    if (reason) return refusal(reason)
    bookings(site).push({
      id: nextId(bookings(site)),
      location_id: Number(body.location_id),
      user_id: params.user!,
      booking_from: `${body.booking_from}:00`,
      booking_to: `${body.booking_to}:00`,
      status: 'BOOKED',
      remarks: null,
    })
    return success(undefined, 'The facility has been booked.')
  },
  'POST main/:society/:id/cancelBooking': ({ params, body }, site) => {
    const booking = findById(bookings(site), params.id)
    if (booking?.status !== 'BOOKED') return refusal('ERBK07')
    Object.assign(booking, { status: 'CANCELLED', remarks: body.remarks })
    return success({ message: 'The booking has been cancelled.' })
  },
}

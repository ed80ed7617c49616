import { formatDate } from '@/common/format/dates'

export interface Booking {
  id: number
  location_id: number | string
  user_id?: number | string
  /** The start and the end in local time, "YYYY-MM-DD HH:mm" with or without seconds. */
  booking_from?: string
  booking_to?: string
  status?: string
  remarks?: string | null
}

export interface BookingForm {
  user_id?: number | string
  /** For example "10:00-11:00" on the day `from_date`. If missing, the fields below contain the start and end. */
  slot?: string
  from_date?: string
  to_date?: string
  from_time?: string
  to_time?: string
}

export const isCancelled = ({ status }: Booking) => /^cancel/i.test(status ?? '')

export const formatWithoutSeconds = (time?: string) => formatDate(time, 'YYYY-MM-DD HH:mm')

export const getPeriod = ({ from_date, from_time, to_date, to_time }: BookingForm) => ({
  from: `${from_date} ${from_time}`,
  to: `${to_date} ${to_time}`,
})

export function createBookingBody(form: BookingForm, location_id: number) {
  const [from_time, to_time] = form.slot?.split('-') ?? []
  const completeForm = form.slot ? { ...form, to_date: form.from_date, from_time, to_time } : form
  const { from, to } = getPeriod(completeForm)
  return { ...completeForm, location_id, booking_from: from, booking_to: to }
}

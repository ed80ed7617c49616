// When the resident would like the staff to come. Times are "HH:mm", which compare rightly as texts.
import { formatTime } from '@/common/format/calendarDays'
import { formatDate, today } from '@/common/format/dates'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'

export interface Hours {
  from: string
  to: string
}

export interface Visit extends Hours {
  date: string
}

/** The earliest start on that day. */
export const mimTimeVisit = (date: string) => (date === today() ? formatDate(new Date(), 'HH:mm') : undefined)

/** Two hours on, but within the day and the society's hours. */
export function getToTime(from: string, hours?: Hours): string {
  const hour = parseInt(from) + 2
  if (isNaN(hour)) return ''
  const to = hour > 23 ? '23:59' : String(hour).padStart(2, '0') + from.slice(2)
  const closing = hours?.to.padStart(5, '0') ?? to
  return from < closing && closing < to ? closing : to
}

/** Whether the visit can be asked for, given the society's visiting hours. */
export function visitChecks({ date, from, to }: Visit, hours?: Hours): Check[] {
  const outside = hours ? fill(LANG.AVAILABLE_TIME_IS, { from: hours.from, to: hours.to }) : LANG.NO_VISIT_HOURS
  return [
    [date && date < today(), LANG.INVALID_DATE_DATE_SHOULD_BE_TODAY_OR_FUTURE_DATE, 'date'],
    [!from || !to, LANG.PLEASE_SELECT_VISIT_TIME, from ? 'to' : 'from'],
    [to < from, LANG.INVALID_TIME_FROM_TIME_SHOULD_BE_LESS_THAN_TO_TIME, 'to'],
    // The society's hours may be written as "9:00".
    [!hours || from < hours.from.padStart(5, '0'), outside, 'from'],
    [hours && to > hours.to.padStart(5, '0'), outside, 'to'],
  ]
}

/** The service takes a time of day as a moment on the first day of 1970. */
export const visitFields = ({ date, from, to }: Visit) => ({
  probable_date: date,
  from_time: new Date(`1970-01-01T${from}`),
  to_time: new Date(`1970-01-01T${to}`),
  probable_time: `${formatTime(from)} to ${formatTime(to)}`,
})

// The visit time that the resident prefers. Times have the format "HH:mm", so they can be compared as texts.
import { formatTime } from '@/common/format/calendarDays'
import { formatDate, today } from '@/common/format/dates'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'

export interface VisitingHours {
  from: string
  to: string
}

export interface Visit extends VisitingHours {
  date: string
}

/** The earliest time at which a visit can begin on this day. Undefined if any time is possible. */
export const mimTimeVisit = (date: string) => (date === today() ? formatDate(new Date(), 'HH:mm') : undefined)

/**
 * Returns the earliest end of a visit, which the form also proposes. This is two hours after `from`, but not later than
 * the end of the day or of the visiting hours.
 */
export function getToTime(from: string, hours?: VisitingHours): string {
  const hour = parseInt(from) + 2
  if (isNaN(hour)) return ''
  const to = hour > 23 ? '23:59' : String(hour).padStart(2, '0') + from.slice(2)
  const closingTime = hours?.to.padStart(5, '0') ?? to
  return from < closingTime && closingTime < to ? closingTime : to
}

/** Checks the date and the times of a visit. If the visiting hours are unknown, every visit is refused. */
export function createVisitChecks({ date, from, to }: Visit, hours?: VisitingHours): Check[] {
  const outsideHoursText = hours
    ? insertValues(LANG.AVAILABLE_TIME_IS, { from: hours.from, to: hours.to })
    : LANG.NO_VISIT_HOURS
  return [
    [date && date < today(), LANG.INVALID_DATE_DATE_SHOULD_BE_TODAY_OR_FUTURE_DATE, 'date'],
    [!from || !to, LANG.PLEASE_SELECT_VISIT_TIME, from ? 'to' : 'from'],
    [to < from, LANG.INVALID_TIME_FROM_TIME_SHOULD_BE_LESS_THAN_TO_TIME, 'to'],
    // Adds a missing zero to visiting hours such as "9:00", so that they can be compared as texts.
    [!hours || from < hours.from.padStart(5, '0'), outsideHoursText, 'from'],
    [hours && to > hours.to.padStart(5, '0'), outsideHoursText, 'to'],
  ]
}

/** The service expects a time of day as a date and time on 1 January 1970. */
export const createVisitFields = ({ date, from, to }: Visit) => ({
  probable_date: date,
  from_time: new Date(`1970-01-01T${from}`),
  to_time: new Date(`1970-01-01T${to}`),
  probable_time: `${formatTime(from)} to ${formatTime(to)}`,
})

// Calculations with local calendar days. An invalid date gives undefined or an empty text.
import { insertValues } from '../language/insertValues'
import { LANG } from '../language/texts'
import { formatDate, toDate, type DateValue } from './dates'

export const getYMD = (date: DateValue, sep?: string | null) =>
  formatDate(date, 'YYYY-MM-DD').replaceAll('-', sep ?? '-')

export const getMonthEnd = (date: Date, monthsLater = 0) =>
  new Date(date.getFullYear(), date.getMonth() + monthsLater + 1, 0)

export function lastDayOfMonth(when: DateValue): string {
  const date = toDate(when)
  return getYMD(date && getMonthEnd(date))
}

/**
 * The same day some months later, for billing cycles. The last day of a month stays the last day: 28 February becomes
 * 31 March. If the new month is too short, the result is its last day: 30 January becomes 28 February.
 */
export function getCLONEYM(when: DateValue, sep: string | null | undefined, months: number): string {
  const date = toDate(when)
  if (!date) return ''
  const newDate = getMonthEnd(date, months)
  if (date.getDate() < getMonthEnd(date).getDate()) newDate.setDate(Math.min(date.getDate(), newDate.getDate()))
  return getYMD(newDate, sep)
}

/** The same day some months earlier, or the last day of that month if it is shorter. */
export function subtractMonths(when: DateValue, months: number): string {
  const date = toDate(when)
  if (!date) return ''
  const newDate = getMonthEnd(date, -months)
  newDate.setDate(Math.min(date.getDate(), newDate.getDate()))
  return getYMD(newDate)
}

/**
 * Adds years and months to a date. If the new month is too short for the day, the result is in the month after it: 31
 * January becomes 3 March.
 */
export function addYearMonth(when: DateValue, years: number, months: number): Date | undefined {
  const date = toDate(when)
  date?.setMonth(date.getMonth() + months)
  date?.setFullYear(date.getFullYear() + years)
  return date
}

export function nextMonthEndDate(when: DateValue): Date | undefined {
  const date = toDate(when)
  return date && getMonthEnd(date, 1)
}

/** The date `days` later, at midnight. */
export function addnoofdays(when: DateValue, days: number | string): Date | undefined {
  const date = toDate(when)
  return date && new Date(date.getFullYear(), date.getMonth(), date.getDate() + Number(days))
}

export const subtractnoofdays = (when: DateValue, days: number | string) => addnoofdays(when, -days)

/** 1 if `a` is later, -1 if it is earlier, and 0 if both are equal or one is invalid. */
export const compareDate = (a: DateValue, b: DateValue) => Math.sign(Number(toDate(a)) - Number(toDate(b))) || 0

export function schedToDay(when: DateValue): string {
  const isDaysFromToday = (days: number) => getYMD(when) === getYMD(addnoofdays(new Date(), days))
  if (isDaysFromToday(0)) return LANG.SCHEDULED_TODAY
  if (isDaysFromToday(1)) return LANG.SCHEDULED_TOMORROW
  if (isDaysFromToday(-1)) return LANG.WAS_SCHEDULED_YESTERDAY
  return toDate(when) ? insertValues(LANG.SCHEDULED_FOR_DATE, { date: formatDate(when) }) : ''
}

/** "14:05:00" as "02:05 PM". */
export const formatTime = (time: string | null | undefined) => (time ? formatDate(`2000-01-01 ${time}`, 'hh:mm A') : '')

/** "01-Mar-2025 – 31-Mar-2025", or a single day by itself. */
export const formatPeriod = (from: DateValue, to: DateValue) =>
  [...new Set([from, to].map((day) => formatDate(day)))].join(' – ')

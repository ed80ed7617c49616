// Steps on the local calendar. What is no date gives no date, or an empty text.
import { fill } from '../language/fill'
import { LANG } from '../language/texts'
import { formatDate, toDate, type DateValue } from './dates'

export const getYMD = (date: DateValue, sep?: string | null) =>
  formatDate(date, 'YYYY-MM-DD').replaceAll('-', sep ?? '-')

/** The last day of the month, or of one so many months on. */
export const getMonthEnd = (date: Date, monthsOn = 0) => new Date(date.getFullYear(), date.getMonth() + monthsOn + 1, 0)

export function lastDayOfMonth(when: DateValue): string {
  const date = toDate(when)
  return getYMD(date && getMonthEnd(date))
}

/** The same day some months on, as billing cycles count: a month's last day stays the last, and none overflows. */
export function getCLONEYM(when: DateValue, sep: string | null | undefined, months: number): string {
  const date = toDate(when)
  if (!date) return ''
  const target = getMonthEnd(date, months)
  if (date.getDate() < getMonthEnd(date).getDate()) target.setDate(Math.min(date.getDate(), target.getDate()))
  return getYMD(target, sep)
}

/** The same day some months earlier, or the end of a month that lacks it. */
export function subtractMonths(when: DateValue, months: number): string {
  const date = toDate(when)
  if (!date) return ''
  const target = getMonthEnd(date, -months)
  target.setDate(Math.min(date.getDate(), target.getDate()))
  return getYMD(target)
}

/** The end of a tenancy. Unlike in `getCLONEYM`, a day that the month lacks runs on into the next. */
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

/** At midnight. */
export function addnoofdays(when: DateValue, days: number | string): Date | undefined {
  const date = toDate(when)
  return date && new Date(date.getFullYear(), date.getMonth(), date.getDate() + Number(days))
}

export const subtractnoofdays = (when: DateValue, days: number | string) => addnoofdays(when, -days)

/** 1 when `a` is later, -1 when earlier; 0 when they are equal or either is no date. */
export const compareDate = (a: DateValue, b: DateValue) => Math.sign(Number(toDate(a)) - Number(toDate(b))) || 0

export function schedToDay(when: DateValue): string {
  const isIn = (days: number) => getYMD(when) === getYMD(addnoofdays(new Date(), days))
  if (isIn(0)) return LANG.SCHEDULED_TODAY
  if (isIn(1)) return LANG.SCHEDULED_TOMORROW
  if (isIn(-1)) return LANG.WAS_SCHEDULED_YESTERDAY
  return toDate(when) ? fill(LANG.SCHEDULED_FOR_DATE, { date: formatDate(when) }) : ''
}

/** "14:05:00" as "02:05 PM". */
export const formatTime = (time: string | null | undefined) => (time ? formatDate(`2000-01-01 ${time}`, 'hh:mm A') : '')

/** "01-Mar-2025 – 31-Mar-2025", or a single day by itself. */
export const formatPeriod = (from: DateValue, to: DateValue) =>
  [...new Set([from, to].map((day) => formatDate(day)))].join(' – ')

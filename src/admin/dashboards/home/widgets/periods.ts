import { getYMD, subtractMonths, subtractnoofdays } from '@/common/format/calendarDays'
import { formatDate, toDate, today } from '@/common/format/dates'
import { UserFacingError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'

/** The stored HTML of a dashboard sometimes passes a number as a text. */
export type NumberOrText = number | string

export interface Period {
  startDate: string
  endDate: string
}

const TIME_UNIT_LENGTHS = new Map(
  Object.entries({
    d: { days: 1, months: 0 },
    w: { days: 7, months: 0 },
    M: { days: 0, months: 1 },
    Q: { days: 0, months: 3 },
    y: { days: 0, months: 12 },
  }),
)
const TIME_UNIT_LETTERS = new Map(Object.entries({ day: 'd', week: 'w', month: 'M', quarter: 'Q', year: 'y' }))

/**
 * Returns the date `count` "days", "weeks", "months", "quarters" or "years" ago. On 31 March, one month ago is the last
 * day of February.
 */
export function getDateBefore(count: NumberOrText, unit = 'months'): string {
  const step = TIME_UNIT_LENGTHS.get(TIME_UNIT_LETTERS.get(unit.toLowerCase().replace(/s$/, '')) ?? unit)
  if (!step || !Number.isFinite(Number(count))) throw new Error(`"${count} ${unit}" is no period.`)
  const monthsBefore = subtractMonths(new Date(), Number(count) * step.months)
  return getYMD(subtractnoofdays(monthsBefore, Number(count) * step.days))
}

export const getPeriodUntilToday = (count: NumberOrText, unit?: string): Period => ({
  startDate: getDateBefore(count, unit),
  endDate: today(),
})

export const MONTH_NAMES = Array.from({ length: 12 }, (_, month) => formatDate(new Date(2000, month), 'MMM'))

/** Returns the first and the last day of a month. January is 1. */
export const getMonthPeriod = (year: NumberOrText, month: NumberOrText): Period => ({
  startDate: getYMD(new Date(Number(year), Number(month) - 1, 1)),
  endDate: getYMD(new Date(Number(year), Number(month), 0)),
})

/** Shortens a date for the axis of a chart. Returns any other text unchanged. */
export const formatDayLabel = (time: string) =>
  (/^\d{4}-\d\d-\d\d$/.test(time) && formatDate(time, 'D MMM')) || String(time ?? '-')

/** The service reads this date as "since the beginning". */
export const EARLIEST_DATE = '0000-00-00'

/** `duration` is "1w" for one week, or a number of months. */
export const getStartDate = (duration: NumberOrText) =>
  duration === '1w' ? getDateBefore(1, 'weeks') : getDateBefore(duration)

export const fillMissingDatesWithToday = (period?: Partial<Period>): Period => ({
  ...period,
  startDate: period?.startDate || today(),
  endDate: period?.endDate || today(),
})

export function requireDates(...days: (string | undefined)[]): void {
  if (!days.every(toDate)) throw new UserFacingError(LANG.FILL_IN_THE_DATES)
}

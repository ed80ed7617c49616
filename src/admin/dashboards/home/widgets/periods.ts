import { getYMD, subtractMonths, subtractnoofdays } from '@/common/format/calendarDays'
import { formatDate, toDate, today } from '@/common/format/dates'
import { RefusedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'

/** Markup hands numbers over as texts too. */
export type NumberOrText = number | string

export interface Period {
  startDate: string
  endDate: string
}

const UNIT_STEPS = new Map(
  Object.entries({
    d: { days: 1, months: 0 },
    w: { days: 7, months: 0 },
    M: { days: 0, months: 1 },
    Q: { days: 0, months: 3 },
    y: { days: 0, months: 12 },
  }),
)
const UNIT_LETTERS = new Map(Object.entries({ day: 'd', week: 'w', month: 'M', quarter: 'Q', year: 'y' }))

/** Today less so many "days", "weeks", "months", "quarters" or "years". A day that the month lacks becomes its last. */
export function getDateBefore(count: NumberOrText, unit = 'months'): string {
  const step = UNIT_STEPS.get(UNIT_LETTERS.get(unit.toLowerCase().replace(/s$/, '')) ?? unit)
  if (!step || !Number.isFinite(Number(count))) throw new Error(`"${count} ${unit}" is no period.`)
  const monthsBefore = subtractMonths(new Date(), Number(count) * step.months)
  return getYMD(subtractnoofdays(monthsBefore, Number(count) * step.days))
}

export const getPeriodUntilToday = (count: NumberOrText, unit?: string): Period => ({
  startDate: getDateBefore(count, unit),
  endDate: today(),
})

export const MONTH_NAMES = Array.from({ length: 12 }, (_, month) => formatDate(new Date(2000, month), 'MMM'))

/** From the month's first day to its last. January is 1. */
export const getMonthPeriod = (year: NumberOrText, month: NumberOrText): Period => ({
  startDate: getYMD(new Date(Number(year), Number(month) - 1, 1)),
  endDate: getYMD(new Date(Number(year), Number(month), 0)),
})

/** A day as an axis has room for it. Any other label of a time stays as it came. */
export const formatDayLabel = (time: string) =>
  (/^\d{4}-\d\d-\d\d$/.test(time) && formatDate(time, 'D MMM')) || String(time ?? '-')

/** The service's word for "since ever". */
export const EARLIEST_DATE = '0000-00-00'

/** "1w", or a number of months. */
export const getStartDate = (duration: NumberOrText) =>
  duration === '1w' ? getDateBefore(1, 'weeks') : getDateBefore(duration)

export const fillWithToday = (period?: Partial<Period>): Period => ({
  ...period,
  startDate: period?.startDate || today(),
  endDate: period?.endDate || today(),
})

/** For a widget that has nothing true to show without its dates. */
export function requireDates(...days: (string | undefined)[]): void {
  if (!days.every(toDate)) throw new RefusedError(LANG.FILL_IN_THE_DATES)
}

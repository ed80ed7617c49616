import { getYMD, subtractMonths, subtractnoofdays } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'

/** The first and the last day. If one is missing, the range has no limit on that side. */
export interface DateRange {
  previousDate?: string
  currentDate?: string
}

/** Returns a range that ends today and begins `count` days ago ("week") or `count` months ago ("month"). */
export const getdateWise = (timePeriod: 'week' | 'month', count: number): DateRange => ({
  previousDate: timePeriod === 'week' ? getYMD(subtractnoofdays(today(), count)) : subtractMonths(today(), count),
  currentDate: today(),
})

/** Returns true for an empty `day`, so that entries without a date are never hidden. */
export const isUndatedOrInRange = (day: string, { previousDate, currentDate }: DateRange) =>
  !day || (day >= (previousDate || day) && day <= (currentDate || day))

import { getYMD, subtractMonths, subtractnoofdays } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'

/** The first and the last day. If one is missing, the range has no limit on that side. */
export interface DateRange {
  previousDate?: string
  currentDate?: string
}

/** Returns a range that ends today. For "week", `count` is a number of days. For "month", it is a number of months. */
export const getdateWise = (timePeriod: 'week' | 'month', count: number): DateRange => ({
  previousDate: timePeriod === 'week' ? getYMD(subtractnoofdays(today(), count)) : subtractMonths(today(), count),
  currentDate: today(),
})

export const isUndatedOrInRange = (day: string, { previousDate, currentDate }: DateRange) =>
  !day || (day >= (previousDate || day) && day <= (currentDate || day))

import { getYMD, subtractMonths, subtractnoofdays } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'

/** The first and the last day. An end that is missing is open. */
export interface DateRange {
  previousDate?: string
  currentDate?: string
}

/** Up to today: a "week" reaches back so many days, a "month" so many calendar months. */
export const getdateWise = (timePeriod: 'week' | 'month', count: number): DateRange => ({
  previousDate: timePeriod === 'week' ? getYMD(subtractnoofdays(today(), count)) : subtractMonths(today(), count),
  currentDate: today(),
})

/** What has no date is never hidden. */
export const isInDateRange = (day: string, { previousDate, currentDate }: DateRange) =>
  !day || (day >= (previousDate || day) && day <= (currentDate || day))

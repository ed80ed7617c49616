import { getYMD, subtractMonths, subtractnoofdays } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'

/** The first and the last day. An end that is missing is open. */
export interface DateWindow {
  previousDate?: string
  currentDate?: string
}

/** Up to today: a "week" reaches back so many days, a "month" so many calendar months. */
export const getdateWise = (timePeriod: 'week' | 'month', count: number): DateWindow => ({
  previousDate: timePeriod === 'week' ? getYMD(subtractnoofdays(today(), count)) : subtractMonths(today(), count),
  currentDate: today(),
})

/** What has no date is never hidden. */
export const isInWindow = (day: string, { previousDate, currentDate }: DateWindow) =>
  !day || (day >= (previousDate || day) && day <= (currentDate || day))

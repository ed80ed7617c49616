import { getYMD, subtractnoofdays } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'

/** The first and the last day. An end that is missing is open. */
export interface DateWindow {
  previousDate?: string
  currentDate?: string
}

/** A day that the month lacks becomes its last. */
function monthsAgo(count: number): Date {
  const now = new Date()
  const date = new Date(now.getFullYear(), now.getMonth() - count + 1, 0)
  date.setDate(Math.min(now.getDate(), date.getDate()))
  return date
}

/** Up to today: a "week" reaches back so many days, a "month" so many calendar months. */
export const getdateWise = (timePeriod: 'week' | 'month', count: number): DateWindow => ({
  previousDate: getYMD(timePeriod === 'week' ? subtractnoofdays(today(), count) : monthsAgo(count)),
  currentDate: today(),
})

/** What has no date is never hidden. */
export const isInWindow = (day: string, { previousDate, currentDate }: DateWindow) =>
  !day || (day >= (previousDate || day) && day <= (currentDate || day))

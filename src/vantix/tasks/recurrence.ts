import { getYMD, getMonthEnd } from '@/common/format/calendarDays'
import { toDate } from '@/common/format/dates'
import type { Schedule } from './records'

/** A number (`no`) of months or days. */
export interface DateStep {
  no: number
  type: 'M' | 'd'
}

type Recurrence = Pick<Schedule, 'start_date' | 'frequency' | 'recurring'>

const MAX_STEPS = 501
const MONTHLY: DateStep = { no: 1, type: 'M' }
const STEP_BY_FREQUENCY: Record<string, DateStep> = {
  Y: { no: 12, type: 'M' },
  H: { no: 6, type: 'M' },
  Q: { no: 3, type: 'M' },
  M: MONTHLY,
  W: { no: 7, type: 'd' },
  D: { no: 1, type: 'd' },
}

/** Adds days or months to a date. For example, 31 January plus one month is the last day of February. */
export function addDaysOrMonths(date: Date, { no: count, type: unit }: DateStep): Date {
  const next = new Date(date)
  if (unit === 'd') next.setDate(date.getDate() + count)
  else next.setMonth(date.getMonth() + count, Math.min(date.getDate(), getMonthEnd(date, count).getDate()))
  return next
}

function getRecurringFactor({ frequency, recurring }: Recurrence): DateStep {
  const { no, type } = STEP_BY_FREQUENCY[String(frequency).toUpperCase()] ?? MONTHLY
  return { no: no * Number(recurring), type }
}

/** Returns the dates after the start date. Each is calculated from the previous date: 31 Jan, 29 Feb, 29 Mar. */
export function getNextDates(schedule: Recurrence, from: string, to: string): string[] {
  const step = getRecurringFactor(schedule)
  const dates: string[] = []
  let date = toDate(schedule.start_date)
  if (!date || !(step.no > 0)) return dates
  for (let count = 0; count < MAX_STEPS; count++) {
    date = addDaysOrMonths(date, step)
    const day = getYMD(date)
    if (day > to) break
    if (day >= from) dates.push(day)
  }
  return dates
}

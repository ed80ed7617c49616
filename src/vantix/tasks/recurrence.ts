import { getYMD, getMonthEnd } from '@/common/format/calendarDays'
import { toDate } from '@/common/format/dates'
import type { Schedule } from './records'

/** So many months or days. */
export interface Step {
  no: number
  type: 'M' | 'd'
}

type Rhythm = Pick<Schedule, 'start_date' | 'frequency' | 'recurring'>

const MOST_STEPS = 501
const MONTHLY: Step = { no: 1, type: 'M' }
const STEPS: Record<string, Step> = {
  Y: { no: 12, type: 'M' },
  H: { no: 6, type: 'M' },
  Q: { no: 3, type: 'M' },
  M: MONTHLY,
  W: { no: 7, type: 'd' },
  D: { no: 1, type: 'd' },
}

/** A month that lacks the day gives its last. */
export function stepped(date: Date, { no, type }: Step): Date {
  const next = new Date(date)
  if (type === 'd') next.setDate(date.getDate() + no)
  else next.setMonth(date.getMonth() + no, Math.min(date.getDate(), getMonthEnd(date, no).getDate()))
  return next
}

function getRecurringFactor({ frequency, recurring }: Rhythm): Step {
  const { no, type } = STEPS[String(frequency).toUpperCase()] ?? MONTHLY
  return { no: no * Number(recurring), type }
}

/** The start date itself is not among them. Each step goes on from the last, so a shortened day stays short. */
export function getNextDates(schedule: Rhythm, from: string, to: string): string[] {
  const step = getRecurringFactor(schedule)
  const dates: string[] = []
  let date = toDate(schedule.start_date)
  if (!date || !(step.no > 0)) return dates
  for (let count = 0; count < MOST_STEPS; count++) {
    date = stepped(date, step)
    const day = getYMD(date)
    if (day > to) break
    if (day >= from) dates.push(day)
  }
  return dates
}

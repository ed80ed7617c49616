import { getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'

/** Markup hands numbers over as texts too. */
export type Count = number | string

export interface Period {
  startDate: string
  endDate: string
}

const STEPS = new Map(
  Object.entries({
    d: { days: 1, months: 0 },
    w: { days: 7, months: 0 },
    M: { days: 0, months: 1 },
    Q: { days: 0, months: 3 },
    y: { days: 0, months: 12 },
  }),
)
const LETTERS = new Map(Object.entries({ day: 'd', week: 'w', month: 'M', quarter: 'Q', year: 'y' }))

/** Today less so many "days", "weeks", "months", "quarters" or "years". A day that the month lacks becomes its last. */
export function ago(count: Count, unit = 'months'): string {
  const step = STEPS.get(LETTERS.get(unit.toLowerCase().replace(/s$/, '')) ?? unit)
  if (!step || !Number.isFinite(Number(count))) throw new Error(`"${count} ${unit}" is no period.`)
  const now = new Date()
  const month = now.getMonth() - Number(count) * step.months
  const day = Math.min(now.getDate(), new Date(now.getFullYear(), month + 1, 0).getDate())
  return getYMD(new Date(now.getFullYear(), month, day - Number(count) * step.days))
}

export const lookBack = (count: Count, unit?: string): Period => ({ startDate: ago(count, unit), endDate: today() })

import { CYCLE_DATES, type Cycle } from '@/admin/books/cycle'
import { isSameId } from '@/common/format/lookupMaps'
import { collection } from '../core/collection'
import { billingMonthOf } from '../core/records'
import { dayOfMonth, times } from '../core/sample'
import { share } from '../core/share'
import { ELECTRICITY, MAINTENANCE, MANUAL } from './plans'

/** This month and the five before it, the oldest first. */
export const MONTHS = times(6, (n) => n - 5)

/** Bills are dated the first of their month, so those for electricity take the readings of the month before. */
function sampleCycle(month: number, bill_type: number): Omit<Cycle, 'id'> {
  const [start_date, end_date] = [dayOfMonth(month), dayOfMonth(month + 1, 0)]
  const name = new Date(start_date).toLocaleString('en-US', { month: 'short', year: 'numeric', timeZone: 'UTC' })
  return {
    cycle: billingMonthOf(start_date),
    display_name: name.replace(' ', '-'),
    bill_type,
    start_date,
    end_date,
    no_of_days: Number(end_date.slice(8)),
    bill_date: start_date,
    bill_due_date: dayOfMonth(month, 15),
    active: 1,
    service_cycle: bill_type === ELECTRICITY ? { METER: { s: dayOfMonth(month - 1), e: start_date } } : null,
    tariff: null,
  }
}

export const cyclesOf = share((): Cycle[] =>
  [
    ...MONTHS.flatMap((month) => [sampleCycle(month, MAINTENANCE), sampleCycle(month, ELECTRICITY)]),
    sampleCycle(0, MANUAL),
  ].map((cycle, n) => ({
    id: n + 1,
    ...cycle,
  })),
)

export const cycleRegister = collection(cyclesOf, {
  name: 'billing cycle',
  filters: { month: 'cycle', bill_type: 'bill_type' },
  texts: ['service_cycle', 'tariff'],
  refuse: ({ cycle, bill_type }, others) =>
    others.some((other) => isSameId(other.cycle, cycle) && isSameId(other.bill_type, bill_type)) &&
    'This plan has a cycle for this month already.',
  // A new cycle's days arrive without a leading zero.
  complete: (cycle) => Object.fromEntries(CYCLE_DATES.map((date) => [date, cycle[date].replace(/\b\d$/, '0$&')])),
})

import { CYCLE_DATES, type Cycle } from '@/admin/books/cycle'
import { isSameId } from '@/common/format/lookupMaps'
import { LAKEVIEW } from '../accounts/people'
import { createCrudHandlers } from '../core/collection'
import { toBillingMonth } from '../core/records'
import type { Site } from '../core/route'
import { dateInMonth, times } from '../core/sample'
import { perSite } from '../core/share'
import { ELECTRICITY, MAINTENANCE, MANUAL } from './plans'

/** This month and the five before it, the oldest first. */
export const MONTH_OFFSETS = times(6, (n) => n - 5)

/** Bills are dated the first of their month, so those for electricity take the readings of the month before. */
function createSampleCycle(monthOffset: number, bill_type: number | null): Omit<Cycle, 'id'> {
  const [start_date, end_date] = [dateInMonth(monthOffset), dateInMonth(monthOffset + 1, 0)]
  const name = new Date(start_date).toLocaleString('en-US', { month: 'short', year: 'numeric', timeZone: 'UTC' })
  return {
    cycle: toBillingMonth(start_date),
    display_name: name.replace(' ', '-'),
    bill_type,
    start_date,
    end_date,
    no_of_days: Number(end_date.slice(8)),
    bill_date: start_date,
    bill_due_date: dateInMonth(monthOffset, 15),
    active: 1,
    service_cycle: bill_type === ELECTRICITY ? { METER: { s: dateInMonth(monthOffset - 1), e: start_date } } : null,
    tariff: null,
  }
}

export const getCycles = perSite((site): Cycle[] => {
  const cycles =
    site.societyId !== LAKEVIEW
      ? MONTH_OFFSETS.map((month) => createSampleCycle(month, null))
      : [
          ...MONTH_OFFSETS.flatMap((month) => [createSampleCycle(month, MAINTENANCE), createSampleCycle(month, ELECTRICITY)]),
          createSampleCycle(0, MANUAL),
        ]
  return cycles.map((cycle, n) => ({ id: n + 1, ...cycle }))
})

/** A month's cycles as bills are made from them: one without a plan is for each. */
export const getMonthCycles = (site: Site, month: unknown): Cycle[] =>
  getCycles(site)
    .filter(({ cycle }) => isSameId(cycle, month))
    .flatMap((cycle) =>
      cycle.bill_type ? cycle : site.society.billTypes.map(({ id: bill_type }) => ({ ...cycle, bill_type })),
    )

export const cycleHandlers = createCrudHandlers(getCycles, {
  name: 'billing cycle',
  filters: { month: 'cycle', bill_type: 'bill_type' },
  jsonFields: ['service_cycle', 'tariff'],
  // One without a plan is for each.
  getRefusalReason: ({ cycle, bill_type }, others) =>
    others.some(
      (other) =>
        isSameId(other.cycle, cycle) && (!other.bill_type || !bill_type || isSameId(other.bill_type, bill_type)),
    ) && 'This plan has a cycle for this month already.',
  // A new cycle's days arrive without a leading zero.
  getComputedFields: (cycle) => Object.fromEntries(CYCLE_DATES.map((date) => [date, cycle[date].replace(/\b\d$/, '0$&')])),
})

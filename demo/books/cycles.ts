import { CYCLE_DATE_FIELDS, type Cycle } from '@/admin/books/cycle'
import { isSameId } from '@/common/format/lookupMaps'
import { LAKEVIEW } from '../accounts/people'
import { createCrudHandlers } from '../core/crudHandlers'
import { toBillingMonth } from '../core/records'
import type { Site } from '../core/route'
import { dateInMonth, times } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { ELECTRICITY_PLAN, MAINTENANCE_PLAN, MANUAL_PLAN } from './plans'

/** The last six months as offsets from the current month, oldest first: -5 to 0. */
export const MONTH_OFFSETS = times(6, (n) => n - 5)

/** Bills have the date of the first day of their month. So electricity bills use the readings of the month before. */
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
    service_cycle:
      bill_type === ELECTRICITY_PLAN ? { METER: { s: dateInMonth(monthOffset - 1), e: start_date } } : null,
    tariff: null,
  }
}

export const getCycles = perSite((site): Cycle[] => {
  const cycles =
    site.societyId !== LAKEVIEW
      ? MONTH_OFFSETS.map((monthOffset) => createSampleCycle(monthOffset, null))
      : [
          ...MONTH_OFFSETS.flatMap((monthOffset) => [
            createSampleCycle(monthOffset, MAINTENANCE_PLAN),
            createSampleCycle(monthOffset, ELECTRICITY_PLAN),
          ]),
          createSampleCycle(0, MANUAL_PLAN),
        ]
  return cycles.map((cycle, n) => ({ id: n + 1, ...cycle }))
})

/** The cycles of a month. A cycle without a plan is returned once for each plan of the society. */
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
  // A cycle without a plan is valid for all plans.
  getRefusalReason: ({ cycle, bill_type }, others) =>
    others.some(
      (other) =>
        isSameId(other.cycle, cycle) && (!other.bill_type || !bill_type || isSameId(other.bill_type, bill_type)),
    ) && 'This plan has a cycle for this month already.',
  // The client sends the days of a new cycle without a leading zero.
  getComputedFields: (cycle) =>
    Object.fromEntries(CYCLE_DATE_FIELDS.map((date) => [date, cycle[date].replace(/\b\d$/, '0$&')])),
})

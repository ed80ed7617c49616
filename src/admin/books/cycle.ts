import { fullmonthyear, type BillingMonth } from '@/common/format/billingMonths'
import { DataService } from '@/common/http/DataService'
import { meansNoData } from '@/common/http/reply'
import { globalCons } from '@/common/society/globalCons'
import { parseJsonFields } from '@/common/society/jsonFields'
import { CachedData, createLookUp } from '@/common/society/lookUp'
import { getPlanId, type PlanChoice } from '@/common/society/plan'
import type { Flag } from '@/common/society/records'

/** From `s` to `e`. Either may be empty. */
interface ServiceWindow {
  s: string
  e: string
}

/** One plan's billing month: the period that is charged, both ends included, and the dates of its bills. */
export interface Cycle {
  id: number
  cycle: BillingMonth
  display_name?: string | null
  bill_type?: number | string | null
  start_date: string
  end_date: string
  no_of_days: number | string
  bill_date: string
  bill_due_date: string
  active: Flag
  /** The payments and readings that count for it. Sent as JSON text, or as null when there is neither window. */
  service_cycle?: { PAYMENT?: ServiceWindow; METER?: ServiceWindow } | null
  /** For the bill formats. Sent as JSON text. */
  tariff?: Record<string, unknown> | null
}

export const CYCLE_DATES = ['start_date', 'end_date', 'bill_date', 'bill_due_date'] as const

export const CYCLE_TEXTS = ['service_cycle', 'tariff'] as const

/** A society that does not bill by several plans needs none for its cycles: one without goes with whatever plan. */
export const belongsToPlan = ({ bill_type }: Pick<Cycle, 'bill_type'>, plan?: PlanChoice) =>
  getPlanId(bill_type) === getPlanId(plan) || !(getPlanId(bill_type) || globalCons.multipleBillType)

export const parseCycle = (sent: object) => parseJsonFields<Cycle>(sent, CYCLE_TEXTS)

/** Every new cycle is given the same name, so the name alone would not tell two months apart. */
function labelOf({ display_name, cycle }: Cycle): string {
  const month = fullmonthyear(cycle)
  return display_name?.includes(month) ? display_name : [month, display_name].filter(Boolean).join(' - ')
}

export const cycles = createLookUp('cycles', () => DataService.getRequest('getBillingCycle'), {
  parseRow: parseCycle,
  getLabel: labelOf,
})

/** The latest month that has bills, "YYYYMM"; empty while there are none. The reply is the month itself. */
export const lastBillMonth = new CachedData(
  'lastBillMonth',
  () => DataService.getRequest<unknown>('lastBillMonth'),
  (reply) => (/^\d{6}$/.test(String(reply)) ? String(reply) : !reply || meansNoData(reply) ? '' : undefined),
)

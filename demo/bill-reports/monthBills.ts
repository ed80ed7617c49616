// Finds the bills and units that a report request selects.
import type { Cycle } from '@/admin/books/cycle'
import { getMonthCycles } from '../books/cycles'
import { calculateBill } from '../books/calculateBill'
import { getBooks } from '../books/sampleBooks'
import { getUnitPlans, getUnits, type Unit } from '../books/plans'
import type { Site } from '../core/route'

/** `like` is the beginning of the unit numbers. If `like` or `plan` is missing or "ALL", it selects everything. */
export interface BillQuery {
  month: string
  like?: string
  plan?: string
}

export const hasUnitPrefix = ({ flat_no }: Pick<Unit, 'flat_no'>, like = 'ALL') =>
  like === 'ALL' || flat_no.startsWith(like)

const compareUnitNumbers = (one: Pick<Unit, 'flat_no'>, other: Pick<Unit, 'flat_no'>) =>
  one.flat_no.localeCompare(other.flat_no, 'en', { numeric: true })

export const getUnitsByPrefix = (site: Site, like?: string) =>
  getUnits(site)
    .filter((unit) => hasUnitPrefix(unit, like))
    .sort(compareUnitNumbers)

const isOnPlan = ({ bill_type }: Pick<Cycle, 'bill_type'>, plan?: string) =>
  !Number(plan) || Number(bill_type) === Number(plan)

export const getMonthBills = (site: Site, { month, like, plan }: BillQuery) =>
  getBooks(site)
    .bills.filter((bill) => String(bill.billing_month) === month && hasUnitPrefix(bill, like) && isOnPlan(bill, plan))
    .sort(compareUnitNumbers)

/** Calculates a month's bills, without storing them. If a bill can't be calculated, `draft` is the reason. */
export function createMonthDrafts(site: Site, { month, like, plan }: BillQuery) {
  const cycles = getMonthCycles(site, month).filter((cycle) => isOnPlan(cycle, plan))
  return getUnitsByPrefix(site, like).flatMap((unit) =>
    cycles
      .filter(({ bill_type }) => getUnitPlans(site, unit).some(({ id }) => id === Number(bill_type)))
      .map((cycle) => ({ unit, draft: calculateBill(site, unit, cycle) })),
  )
}

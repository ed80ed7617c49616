// Which bills and units a report's request means.
import type { Cycle } from '@/admin/books/cycle'
import { cyclesOfMonth } from '../books/cycles'
import { draftBill } from '../books/draftBill'
import { booksOf } from '../books/history'
import { plansOf, unitsOf, type Unit } from '../books/plans'
import type { Site } from '../core/route'

/** A month, the beginning of the units' numbers and a plan. "ALL", or nothing, leaves the last two open. */
export interface Asked {
  month: string
  like?: string
  plan?: string
}

export const isLike = ({ flat_no }: Pick<Unit, 'flat_no'>, like = 'ALL') => like === 'ALL' || flat_no.startsWith(like)

const byUnit = (one: Pick<Unit, 'flat_no'>, other: Pick<Unit, 'flat_no'>) =>
  one.flat_no.localeCompare(other.flat_no, 'en', { numeric: true })

export const unitsLike = (site: Site, like?: string) =>
  unitsOf(site)
    .filter((unit) => isLike(unit, like))
    .sort(byUnit)

const isOfPlan = ({ bill_type }: Pick<Cycle, 'bill_type'>, plan?: string) =>
  !Number(plan) || Number(bill_type) === Number(plan)

export const billsOfMonth = (site: Site, { month, like, plan }: Asked) =>
  booksOf(site)
    .bills.filter((bill) => String(bill.billing_month) === month && isLike(bill, like) && isOfPlan(bill, plan))
    .sort(byUnit)

/** For each unit and each of its plans with a cycle in the month: the bill that a run would make, or why it can't. */
export function draftsOfMonth(site: Site, { month, like, plan }: Asked) {
  const cycles = cyclesOfMonth(site, month).filter((cycle) => isOfPlan(cycle, plan))
  return unitsLike(site, like).flatMap((unit) =>
    cycles
      .filter(({ bill_type }) => plansOf(site, unit).some(({ id }) => id === Number(bill_type)))
      .map((cycle) => ({ unit, draft: draftBill(site, unit, cycle) })),
  )
}

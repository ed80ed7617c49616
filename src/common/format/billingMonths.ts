import { formatDate, toDate, type DateValue } from './dates'

/** Six digits, "YYYYMM". */
export type BillingMonth = string | number

/** Year and month; with the empty separator, the billing month. Takes a month input's "YYYY-MM" too. */
export function getYM(date: DateValue, sep?: string | null): string {
  const day = typeof date === 'string' && /^\d{4}-\d\d$/.test(date) ? `${date}-01` : date
  return formatDate(day, 'YYYY-MM').replace('-', sep ?? '-')
}

export const getCurrYM = (sep?: string | null) => getYM(new Date(), sep)

/** This month as the services take a range: it ends on the 31st whatever the month. */
export function getCurrYMDR(sep?: string | null): string {
  const month = getCurrYM(sep) + (sep ?? '-')
  return `${month}01/${month}31`
}

/** The month's first day, "YYYY-MM-01". */
export function monthyear(month: BillingMonth | null | undefined): string | undefined {
  return month ? `${String(month).slice(0, 4)}-${String(month).slice(4, 6)}-01` : undefined
}

export { monthyear as getDateByMonthYear }

/** The month's first day at midnight UTC. */
export const getDateByYearMonth = (month: BillingMonth) => new Date(monthyear(month) ?? NaN)

/** "Mar-2017" */
export const fullmonthyear = (month: BillingMonth | null | undefined) => formatDate(monthyear(month), 'MMM-YYYY')

export function getDaysOfMonth(month: BillingMonth): number | undefined {
  const first = toDate(monthyear(month))
  return first && new Date(first.getFullYear(), first.getMonth() + 1, 0).getDate()
}

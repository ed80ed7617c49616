import { formatDate, toDate, type DateValue } from './dates'

/** Six digits, "YYYYMM". */
export type BillingMonth = string | number

/** Returns a month such as "2024-03", or "202403" if `sep` is empty. `date` can also be the value of a month input. */
export function getYM(date: DateValue, sep?: string | null): string {
  const day = typeof date === 'string' && /^\d{4}-\d\d$/.test(date) ? `${date}-01` : date
  return formatDate(day, 'YYYY-MM').replace('-', sep ?? '-')
}

export const getCurrYM = (sep?: string | null) => getYM(new Date(), sep)

/** The current month as a date range for the services. It always ends on the 31st, even in shorter months. */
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
  const firstDay = toDate(monthyear(month))
  return firstDay && new Date(firstDay.getFullYear(), firstDay.getMonth() + 1, 0).getDate()
}

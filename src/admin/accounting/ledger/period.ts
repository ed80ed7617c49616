import { getYMD, lastDayOfMonth } from '@/common/format/calendarDays'
import { formatDate, toDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import type { Fields } from '@/common/ui/inputs/fields'
import type { AccountingPeriod } from '@/admin/services/PaymentService'

/** Days as "YYYY-MM-DD". An empty text means that the period has no start or no end. */
export interface Period {
  from: string
  to: string
}

export const PERIOD_FIELDS = {
  from: { type: 'date', label: LANG.FROM_DATE },
  to: { type: 'date', label: LANG.TO_DATE },
} satisfies Fields

export const getFinancialYear = (year: number): Period => ({ from: `${year}-04-01`, to: `${year + 1}-03-31` })

const APRIL_INDEX = 3

/** Returns the accounting period, extended to whole months. Without one, returns the current financial year. */
export function getDefaultPeriod(accountingPeriod?: AccountingPeriod, now = new Date()): Period {
  const [start, end] = [toDate(accountingPeriod?.start_date), toDate(accountingPeriod?.end_date)]
  if (!start || !end) return getFinancialYear(now.getFullYear() - Number(now.getMonth() < APRIL_INDEX))
  return {
    from: getYMD(new Date(start.getFullYear(), start.getMonth(), 1)),
    to: lastDayOfMonth(end),
  }
}

export const extendPeriodTo = (period: Period, date?: string): Period => {
  const day = getYMD(date)
  return { from: day && day < period.from ? day : period.from, to: day > period.to ? day : period.to }
}

export const createDateOrderCheck = ({ from, to }: Period): Check => [
  from && to && to < from,
  LANG.TO_DATE_BEFORE_FROM_DATE,
  'to',
]

export const createBothDatesCheck = ({ from, to }: Period): Check => [
  !from || !to,
  LANG.PLEASE_SELECT_FROM_TO_DATE,
  from ? 'to' : 'from',
]

export const toPeriodQuery = ({ from, to }: Period) => ({ from: from || undefined, to: to || undefined })

export const formatPeriod = ({ from, to }: Period) => `${formatDate(from) || '…'} – ${formatDate(to) || '…'}`

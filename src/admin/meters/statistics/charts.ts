import { decodedList } from '@/common/format/decoded'
import { monthyear, type BillingMonth } from '@/common/format/billingMonths'
import { formatDate } from '@/common/format/dates'
import { amount, round, sum, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { MeterReading } from '../readingRecord'

export interface BillPayment {
  billing_Month?: BillingMonth | null
  total?: Amount
  payment?: Amount
}

export interface MonthReading {
  readingMonth?: BillingMonth | null
  gridUnit?: Amount
  dgUnit?: Amount
}

/** A resident's bill, by the readings at its two ends. */
export type ItemReading = { billing_month?: BillingMonth | null } & Partial<
  Record<`${'grid' | 'dg'}_reading_${'prev' | 'curr'}`, Amount>
>

export const LAKH = 100_000

const monthName = (month?: BillingMonth | null) => formatDate(monthyear(month), 'MMM')

/** What `SeriesChart` draws: the values by their series' names. A row without a label is left out. */
function barsOf<Row>(sent: unknown, labelOf: (row: Row) => unknown, values: Record<string, (row: Row) => number>) {
  const rows = decodedList<Row>(sent).filter(labelOf)
  return {
    kind: 'columns' as const,
    labels: rows.map((row) => String(labelOf(row))),
    series: Object.entries(values).map(([name, of]) => ({ name, points: rows.map((row) => ({ value: of(row) })) })),
  }
}

export const consumptionChart = (rows: unknown) =>
  barsOf<Partial<MeterReading>>(rows, (row) => row.date_time, {
    [LANG.GRID]: (row) => amount(row.grid),
    [LANG.DG]: (row) => amount(row.dg),
  })

/** In thousands. */
export const societyConsumptionChart = (rows: unknown) =>
  barsOf<MonthReading>(rows, (row) => monthName(row.readingMonth), {
    [LANG.GRID_UNITS_USED]: (row) => round(amount(row.gridUnit) / 1000),
    [LANG.DG_UNITS_USED]: (row) => round(amount(row.dgUnit) / 1000),
  })

export const billPaymentChart = (rows: unknown, scale = 1) =>
  barsOf<BillPayment>(rows, (row) => monthName(row.billing_Month), {
    [LANG.BILL]: (row) => round(amount(row.total) / scale),
    [LANG.PAYMENT]: (row) => round(amount(row.payment) / scale),
  })

/** A register that lacks one of its two readings counts for nothing. */
const usedBetween = (prev: Amount, curr: Amount) => (prev == null || curr == null ? 0 : sum([curr, -amount(prev)]))

export const unitsUsed = (row: ItemReading) =>
  sum([
    usedBetween(row.grid_reading_prev, row.grid_reading_curr),
    usedBetween(row.dg_reading_prev, row.dg_reading_curr),
  ])

export const ownConsumptionChart = (rows: unknown) =>
  barsOf<ItemReading>(rows, (row) => monthName(row.billing_month), { [LANG.GRID_UNITS_USED]: unitsUsed })

const COLOURS = { paid: '#5a9e5f', unpaid: '#c8553d', partial: '#e0a030' }

export const dueOn = ({ total, payment }: BillPayment) => sum([total, -amount(payment)])

export const amountSlices = (rows: readonly BillPayment[]) => [
  { label: LANG.PAID, value: sum(rows.map((row) => row.payment)), colour: COLOURS.paid },
  { label: LANG.AMOUNT_DUE_SHORT, value: sum(rows.map(dueOn)), colour: COLOURS.unpaid },
]

/** A unit that has paid more than its bill counts as paid. */
export function unitSlices(rows: readonly BillPayment[]) {
  const billed = rows.filter((row) => amount(row.total))
  const owing = billed.filter((row) => dueOn(row) > 0)
  const partial = owing.filter((row) => amount(row.payment) > 0).length
  return [
    { label: LANG.PAID, value: billed.length - owing.length, colour: COLOURS.paid },
    { label: LANG.UNPAID, value: owing.length - partial, colour: COLOURS.unpaid },
    { label: LANG.PARTLY_PAID_SHORT, value: partial, colour: COLOURS.partial },
  ]
}

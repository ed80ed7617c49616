import { parseJsonList } from '@/common/format/parseJson'
import { monthyear, type BillingMonth } from '@/common/format/billingMonths'
import { formatDate } from '@/common/format/dates'
import { parseAmount, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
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

/** The meter readings at the start and at the end of a resident's billing month. */
export type ItemReading = { billing_month?: BillingMonth | null } & Partial<
  Record<`${'grid' | 'dg'}_reading_${'prev' | 'curr'}`, Amount>
>

export const LAKH = 100_000

const getMonthName = (month?: BillingMonth | null) => formatDate(monthyear(month), 'MMM')

/**
 * Creates the data of a `SeriesChart`. The keys of `valueGetters` name the series. Rows without a label are left out.
 */
function createColumnChart<Row>(
  data: unknown,
  getLabel: (row: Row) => unknown,
  valueGetters: Record<string, (row: Row) => number>,
) {
  const rows = parseJsonList<Row>(data).filter(getLabel)
  return {
    kind: 'columns' as const,
    labels: rows.map((row) => String(getLabel(row))),
    series: Object.entries(valueGetters).map(([name, getValue]) => ({
      name,
      points: rows.map((row) => ({ value: getValue(row) })),
    })),
  }
}

export const consumptionChart = (rows: unknown) =>
  createColumnChart<Partial<MeterReading>>(rows, (row) => row.date_time, {
    [LANG.GRID]: (row) => parseAmount(row.grid),
    [LANG.DG]: (row) => parseAmount(row.dg),
  })

export const createSocietyConsumptionChart = (rows: unknown) =>
  createColumnChart<MonthReading>(rows, (row) => getMonthName(row.readingMonth), {
    [LANG.GRID_UNITS_USED]: (row) => roundAmount(parseAmount(row.gridUnit) / 1000),
    [LANG.DG_UNITS_USED]: (row) => roundAmount(parseAmount(row.dgUnit) / 1000),
  })

export const createBillPaymentChart = (rows: unknown, scale = 1) =>
  createColumnChart<BillPayment>(rows, (row) => getMonthName(row.billing_Month), {
    [LANG.BILL]: (row) => roundAmount(parseAmount(row.total) / scale),
    [LANG.PAYMENT]: (row) => roundAmount(parseAmount(row.payment) / scale),
  })

const getReadingDifference = (previousReading: Amount, currentReading: Amount) =>
  previousReading == null || currentReading == null ? 0 : sumAmounts([currentReading, -parseAmount(previousReading)])

export const getElectricityConsumption = (row: ItemReading) =>
  sumAmounts([
    getReadingDifference(row.grid_reading_prev, row.grid_reading_curr),
    getReadingDifference(row.dg_reading_prev, row.dg_reading_curr),
  ])

export const createConsumptionChart = (rows: unknown) =>
  createColumnChart<ItemReading>(rows, (row) => getMonthName(row.billing_month), {
    [LANG.GRID_UNITS_USED]: getElectricityConsumption,
  })

const COLOURS = { paid: '#5a9e5f', unpaid: '#c8553d', partial: '#e0a030' }

export const getAmountDue = ({ total, payment }: BillPayment) => sumAmounts([total, -parseAmount(payment)])

export const createAmountSlices = (rows: readonly BillPayment[]) => [
  { label: LANG.PAID, value: sumAmounts(rows.map((row) => row.payment)), colour: COLOURS.paid },
  { label: LANG.AMOUNT_DUE_SHORT, value: sumAmounts(rows.map(getAmountDue)), colour: COLOURS.unpaid },
]

/** A unit that has paid more than its bill counts as paid. */
export function createPaymentStatusSlices(rows: readonly BillPayment[]) {
  const billedUnits = rows.filter((row) => parseAmount(row.total))
  const unitsWithDues = billedUnits.filter((row) => getAmountDue(row) > 0)
  const partlyPaidCount = unitsWithDues.filter((row) => parseAmount(row.payment) > 0).length
  return [
    { label: LANG.PAID, value: billedUnits.length - unitsWithDues.length, colour: COLOURS.paid },
    { label: LANG.UNPAID, value: unitsWithDues.length - partlyPaidCount, colour: COLOURS.unpaid },
    { label: LANG.PARTLY_PAID_SHORT, value: partlyPaidCount, colour: COLOURS.partial },
  ]
}

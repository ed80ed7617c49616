// Calculates the dashboard's values from the records in `shell.vesqaDB`. Only a page that embeds this app can provide
// these records.
import { getElectricityConsumption, type BillPayment, type ItemReading } from '@/admin/meters/statistics/charts'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { fullmonthyear, type BillingMonth } from '@/common/format/billingMonths'
import { isSameId } from '@/common/format/lookupMaps'
import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'

/**
 * The month links bills and payments to a meter reading. It may be a number or a string, so
 * compare it with `isSameId`, not with `===`.
 */
type MonthlyRecord = { id?: number; billing_month: BillingMonth; amount: Amount }

/**
 * A missing or null date means that the entry doesn't exist, whatever its amount says.
 */
interface BilledMonth extends Partial<Record<'total' | 'payment' | 'adjAmt', Amount>> {
  bill_date?: string | null
  pDate?: string | null
  aDate?: string | null
}

/**
 * Every list is optional, because an embedding page may set only some of them. The functions below
 * must cope with each one missing.
 */
export interface ProvidedRecords {
  complain?: Complaint[]
  bill?: (MonthlyRecord & { id: number; bill_due_date: string })[]
  payment?: MonthlyRecord[]
  item_reading?: ItemReading[]
  billPayment?: BillPayment[]
  houseDetail?: BilledMonth[]
}

export interface StatementEntry extends Partial<Record<'debit' | 'credit' | 'amount' | 'balance', Amount>> {
  date: string
  descr?: string
}

/** Returns a row for each month with a meter reading, the latest month first. */
export function allDetail({ bill, payment, item_reading = [] }: ProvidedRecords) {
  // Both lists must be present, though they may be empty. Otherwise there are no rows at all, even
  // if there are readings.
  if (!bill || !payment) return []
  // `toReversed` copies the array, so the provided records keep their order. The latest month
  // comes first only if the readings are provided from old to new.
  return item_reading.toReversed().map((reading) => {
    // `filter` returns a new array, so reversing it in place doesn't touch the provided rows.
    const filterByMonth = <Row extends MonthlyRecord>(rows: Row[]) =>
      rows.filter(({ billing_month }) => isSameId(billing_month, reading.billing_month)).reverse()
    const month = fullmonthyear(reading.billing_month)
    return {
      month,
      units: getElectricityConsumption(reading),
      bills: filterByMonth(bill),
      payments: filterByMonth(payment),
    }
  })
}

export type MonthRow = ReturnType<typeof allDetail>[number]

/**
 * Turns each month into up to three entries, in the order bill, payment, adjustment, and drops
 * those without a date. A bill of 100 with a payment of 130 gives the balances 100 and -30. An
 * adjustment of 5 becomes the text `-5` and has no balance. `getBalance` relies on this order.
 */
export const houseStatement = ({ houseDetail = [] }: ProvidedRecords): StatementEntry[] =>
  houseDetail.flatMap(({ bill_date, pDate: paymentDate, aDate: adjustmentDate, total, payment, adjAmt }) =>
    [
      { date: bill_date, descr: LANG.BILL, debit: total, amount: total, balance: total },
      {
        date: paymentDate,
        descr: LANG.PAYMENT,
        credit: payment,
        amount: payment,
        balance: sumAmounts([total, -parseAmount(payment)]),
      },
      { date: adjustmentDate, descr: LANG.BILL_ADJUSTMENT, amount: `-${adjAmt}` },
    ].flatMap(({ date, ...entry }) => (date ? [{ date, ...entry }] : [])),
  )

/** The balance of the first bill, not of the whole statement: the bill minus the payment that follows it. */
export function getBalance([first, second = first]: readonly StatementEntry[]): string {
  if (!first) return '0'
  // With a single entry, `second` is the bill itself, which has no credit, so the full amount
  // remains. The same holds if an adjustment comes second.
  const balance = sumAmounts([first.debit, -parseAmount(second?.credit)])
  return formatMoney(balance) + (balance < 0 ? `(${LANG.ADVANCE})` : '')
}

/*
 * Loads the payments of one period and derives the pivot from them on demand. The getters for rows
 * and columns both read the loaded list, so they agree with it after each load and no derived copy
 * has to be updated. They meet in the day key: a row stores its sums under it, and a column reads
 * them by the same key.
 */
import type { Payment } from '@/admin/books/payment'
import { loadPayments } from '@/admin/books/paymentRequests'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { getYMD, subtractMonths } from '@/common/format/calendarDays'
import { formatDate, today } from '@/common/format/dates'
import { sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Table } from '@/common/ui/lists/Table'

interface UnitRow {
  Unit_No: string
  /** The keys are days, such as "2024-02-05". */
  amountsByDay: Record<string, number>
}

const getPaymentDay = (payment: Payment) => getYMD(payment.transaction_date_time)

/** The payments of the past month, in a table with a row for each unit and a column for each day. */
export class ReportController extends AdminScreen {
  /**
   * Both days are fixed when the controller is created, so a later load asks for the same period.
   */
  readonly period = { from_date: subtractMonths(today(), 1), to_date: today() }
  readonly payments = this.addController(new LoadedList<Payment>(() => loadPayments({ get_all: 1, ...this.period })))
  readonly table = new Table(() => this.unitRows, { pageSize: 50 })

  get unitRows(): UnitRow[] {
    const rows = new Map<string, UnitRow>()
    for (const payment of this.payments.rows) {
      // A payment without a unit number isn't dropped. It goes to a row with an empty label.
      const row = rows.get(payment.flat_no) ?? { Unit_No: String(payment.flat_no ?? ''), amountsByDay: {} }
      // The first payment of a day is added to undefined, the later ones to the sum so far: 0.10,
      // then 0.10 + 0.20 = 0.30.
      row.amountsByDay[getPaymentDay(payment)] = sumAmounts([row.amountsByDay[getPaymentDay(payment)], payment.amount])
      rows.set(payment.flat_no, row)
    }
    // Numeric comparison puts A-2 before A-10.
    return [...rows.values()].sort((one, other) => one.Unit_No.localeCompare(other.Unit_No, 'en', { numeric: true }))
  }

  get columns(): Column<UnitRow>[] {
    // Only days with a payment get a column. Sorting them as text is enough, because the keys have
    // the form year, month, day.
    const days = [...new Set(this.payments.rows.map(getPaymentDay))].sort()
    return [
      { key: 'Unit_No', label: LANG.UNIT_NO },
      ...days.map((day) =>
        amountColumn<UnitRow>(day, formatDate(day, 'MMM DD'), (row) => row.amountsByDay[day], { total: true }),
      ),
      amountColumn<UnitRow>('total', LANG.TOTAL, (row) => sumAmounts(Object.values(row.amountsByDay)), { total: true }),
    ]
  }

  override start(): void {
    void this.payments.load()
  }
}

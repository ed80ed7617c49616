import type { Payment } from '@/admin/books/payment'
import { loadPayments } from '@/admin/books/paymentRequests'
import { AdminScreen } from '@/admin/shell/Screen'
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
  /** The sums by "YYYY-MM-DD". */
  days: Record<string, number>
}

const dayOf = (payment: Payment) => getYMD(payment.transaction_date_time)

/** The last month's payments: a row a unit, a column a day. */
export class ReportController extends AdminScreen {
  readonly period = { from_date: subtractMonths(today(), 1), to_date: today() }
  readonly payments = this.addController(new LoadedList<Payment>(() => loadPayments({ get_all: 1, ...this.period })))
  readonly table = new Table(() => this.units, { pageSize: 50 })

  get units(): UnitRow[] {
    const rows = new Map<string, UnitRow>()
    for (const payment of this.payments.rows) {
      const row = rows.get(payment.flat_no) ?? { Unit_No: String(payment.flat_no ?? ''), days: {} }
      row.days[dayOf(payment)] = sumAmounts([row.days[dayOf(payment)], payment.amount])
      rows.set(payment.flat_no, row)
    }
    return [...rows.values()].sort((one, other) => one.Unit_No.localeCompare(other.Unit_No, 'en', { numeric: true }))
  }

  get columns(): Column<UnitRow>[] {
    const days = [...new Set(this.payments.rows.map(dayOf))].sort()
    return [
      { key: 'Unit_No', label: LANG.UNIT_NO },
      ...days.map((day) =>
        amountColumn<UnitRow>(day, formatDate(day, 'MMM DD'), (row) => row.days[day], { total: true }),
      ),
      amountColumn<UnitRow>('total', LANG.TOTAL, (row) => sumAmounts(Object.values(row.days)), { total: true }),
    ]
  }

  override start(): void {
    void this.payments.load()
  }
}

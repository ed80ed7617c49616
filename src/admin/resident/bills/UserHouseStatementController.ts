import { getBalance } from '@/admin/accounting/statements/HouseStatementController'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { Table } from '@/common/ui/lists/Table'

/** The bill, payment and adjustment of one month. Each of them exists only if its date is set. */
interface BilledMonth {
  bill_date?: string
  billId?: number
  total?: Amount
  pDate?: string
  recId?: number
  payment?: Amount
  aDate?: string
  adjId?: number
  adjAmt?: Amount
}

export interface StatementLine {
  date: string
  id: string
  descr: string
  amount: Amount
  debit?: Amount
  credit?: Amount
  balance?: Amount
}

function createStatementLines({
  bill_date,
  billId,
  total,
  pDate: paymentDate,
  recId: receiptId,
  payment,
  aDate: adjustmentDate,
  adjId: adjustmentId,
  adjAmt: adjustment,
}: BilledMonth): StatementLine[] {
  const unpaidAmount = sumAmounts([total, -parseAmount(payment)])
  return [
    { date: bill_date, id: `Bill#${billId}`, descr: 'Bill', amount: total, debit: total, balance: total },
    {
      date: paymentDate,
      id: `Receipt#${receiptId}`,
      descr: 'Payment',
      amount: payment,
      credit: payment,
      balance: unpaidAmount,
    },
    { date: adjustmentDate, id: `Adj#${adjustmentId}`, descr: 'Adjustment', amount: adjustment },
  ].flatMap(({ date, ...line }) => (date ? { date, ...line } : []))
}

/**
 * A short account statement from `shell.vesqaDB`, which a page that embeds this app can set. Without data,
 * `OwnStatement` is shown.
 */
export class UserHouseStatementController extends AdminScreen {
  readonly table = new Table(() => this.detail)

  get detail(): StatementLine[] {
    return ((this.shell.vesqaDB?.houseDetail ?? []) as BilledMonth[]).flatMap(createStatementLines)
  }

  getBalance(): string {
    return getBalance(this.detail)
  }
}

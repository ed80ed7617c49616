import { getBalance } from '@/admin/accounting/statements/HouseStatementController'
import { AdminScreen } from '@/admin/shell/Screen'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { Table } from '@/common/ui/lists/Table'

/** A bill, its payment and an adjustment, each where it has a date. */
interface HouseDetail {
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

export interface ShortLine {
  date: string
  id: string
  descr: string
  amount: Amount
  debit?: Amount
  credit?: Amount
  balance?: Amount
}

function linesOf({ bill_date, billId, total, pDate, recId, payment, aDate, adjId, adjAmt }: HouseDetail): ShortLine[] {
  const left = sumAmounts([total, -parseAmount(payment)])
  return [
    { date: bill_date, id: `Bill#${billId}`, descr: 'Bill', amount: total, debit: total, balance: total },
    { date: pDate, id: `Receipt#${recId}`, descr: 'Payment', amount: payment, credit: payment, balance: left },
    { date: aDate, id: `Adj#${adjId}`, descr: 'Adjustment', amount: adjAmt },
  ].flatMap(({ date, ...line }) => (date ? { date, ...line } : []))
}

/** The short statement that the shell may hold. Where it holds none, the view asks for the whole one. */
export class UserHouseStatementController extends AdminScreen {
  readonly table = new Table(() => this.detail)

  get detail(): ShortLine[] {
    return ((this.shell.vesqaDB?.houseDetail ?? []) as HouseDetail[]).flatMap(linesOf)
  }

  getBalance(): string {
    return getBalance(this.detail)
  }
}

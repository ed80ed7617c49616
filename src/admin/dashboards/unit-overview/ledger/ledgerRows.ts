import type { StatementLine } from '@/admin/books/statement'
import { getCredit, getDebit, describeStatementLine } from '@/admin/books/statementColumns'
import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import type { Plan } from '@/common/society/plan'

export interface Totals {
  debit_balance: number
  credit_balance: number
  total_balance: number
}

/** The complete account statement for one bill plan. The newest line comes first. */
export interface PlanLedger {
  bill_type: Pick<Plan, 'id' | 'name'> & Totals
  rows: StatementLine[]
}

export function createPlanLedger({ id, name }: Pick<Plan, 'id' | 'name'>, rows: StatementLine[]): PlanLedger {
  const totals = { debit_balance: sumAmounts(rows.map(getDebit)), credit_balance: sumAmounts(rows.map(getCredit)) }
  return { bill_type: { id, name, ...totals, total_balance: parseAmount(rows[0]?.balance) }, rows }
}

export function getGrandTotals(ledgers: readonly PlanLedger[]) {
  const sumField = (field: keyof Totals) => sumAmounts(ledgers.map(({ bill_type }) => bill_type[field]))
  return { debit: sumField('debit_balance'), credit: sumField('credit_balance'), total: sumField('total_balance') }
}

const getRowData = ({ name }: Pick<Plan, 'name'>, line: StatementLine) => ({
  'Plan Name': name,
  Date: line.date,
  Type: line.type === 'bill' ? 'INVOICE' : line.type_of_payment,
  Particulars: describeStatementLine(line).join('|'),
  DEBIT: getDebit(line),
  CREDIT: getCredit(line),
  Balance: formatMoney(line.balance),
})

const getTotalRowData = (totals: { name: string } & Partial<Record<keyof Totals, Amount>>) => ({
  'Plan Name': `Total | ${totals.name}`,
  Date: '',
  Type: '',
  Particulars: '',
  DEBIT: totals.debit_balance ?? '',
  CREDIT: totals.credit_balance ?? '',
  Balance: totals.total_balance,
})

export function createExportRows(ledgers: readonly PlanLedger[]): object[] {
  const { total: grandTotal } = getGrandTotals(ledgers)
  return [
    ...ledgers.flatMap(({ bill_type, rows }) => [
      ...rows.map((line) => getRowData(bill_type, line)),
      getTotalRowData(bill_type),
    ]),
    getTotalRowData({ name: 'All Ledger', total_balance: `${grandTotal}${grandTotal > 0 ? '(Debit)' : '(Credit)'}` }),
  ]
}

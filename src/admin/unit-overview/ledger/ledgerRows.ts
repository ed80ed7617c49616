import { relabelled, type StatementLine } from '@/admin/books/statement'
import { formatDate } from '@/common/format/dates'
import { amount, money, sum, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Plan } from '@/common/society/plan'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'

export interface Totals {
  debit_balance: number
  credit_balance: number
  total_balance: number
}

/** One plan's whole account, the newest line first. */
export interface PlanLedger {
  bill_type: Pick<Plan, 'id' | 'name'> & Totals
  rows: StatementLine[]
}

const isBill = ({ type }: StatementLine) => type === 'bill' || type === 'MANUAL_BILL'

/** The one rule for the screen, the totals and the file. */
const isDebit = (line: StatementLine) => isBill(line) || relabelled(line.type_of_payment ?? '') === 'DEBIT'
const debitOf = (line: StatementLine) => (isDebit(line) ? line.current : '')
const creditOf = (line: StatementLine) => (isDebit(line) ? '' : line.current)

export function planLedger({ id, name }: Pick<Plan, 'id' | 'name'>, rows: StatementLine[]): PlanLedger {
  const totals = { debit_balance: sum(rows.map(debitOf)), credit_balance: sum(rows.map(creditOf)) }
  return { bill_type: { id, name, ...totals, total_balance: amount(rows[0]?.balance) }, rows }
}

export function totalsOf(ledgers: readonly PlanLedger[]) {
  const total = (field: keyof Totals) => sum(ledgers.map(({ bill_type }) => bill_type[field]))
  return { debit: total('debit_balance'), credit: total('credit_balance'), total: total('total_balance') }
}

function particulars({ type, statement_no, mode, o_date, o_bank, o_number, remarks }: StatementLine): string[] {
  const instrument = type === 'payment' ? [mode, o_date, o_bank, o_number] : []
  return [statement_no, ...instrument, remarks].filter(Boolean).map(String)
}

export const LEDGER_COLUMNS: Column<StatementLine>[] = [
  { key: 'date', label: LANG.DATE, text: ({ date }) => formatDate(date) },
  {
    key: 'type_of_payment',
    label: LANG.TRANSACTION_TYPE,
    text: (line) => relabelled(line.type_of_payment ?? (isBill(line) ? 'DEBIT' : '')),
  },
  amountColumn('debit', LANG.DEBIT, debitOf),
  amountColumn('credit', LANG.CREDIT, creditOf),
  amountColumn('balance', LANG.BALANCE),
  {
    key: 'remarks',
    label: LANG.REMARKS,
    wide: true,
    text: (line) => particulars({ ...line, o_date: null, o_bank: null }).join(' · '),
  },
]

const getRowData = ({ name }: Pick<Plan, 'name'>, line: StatementLine) => ({
  'Plan Name': name,
  Date: line.date,
  Type: line.type === 'bill' ? 'INVOICE' : line.type_of_payment,
  Particulars: particulars(line).join('|'),
  DEBIT: debitOf(line),
  CREDIT: creditOf(line),
  Balance: money(line.balance),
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

export function exportRows(ledgers: readonly PlanLedger[]): object[] {
  const { total } = totalsOf(ledgers)
  return [
    ...ledgers.flatMap(({ bill_type, rows }) => [
      ...rows.map((line) => getRowData(bill_type, line)),
      getTotalRowData(bill_type),
    ]),
    getTotalRowData({ name: 'All Ledger', total_balance: `${total}${total > 0 ? '(Debit)' : '(Credit)'}` }),
  ]
}

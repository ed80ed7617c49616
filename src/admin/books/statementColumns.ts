import { toDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { relabelled, type StatementLine } from './statement'

const isBill = ({ type }: StatementLine) => type === 'bill' || type === 'MANUAL_BILL'

/** The screen, the totals and the exported file all tell debits from credits by this. */
const isDebit = (line: StatementLine) => isBill(line) || relabelled(line.type_of_payment ?? '') === 'DEBIT'
export const debitOf = (line: StatementLine) => (isDebit(line) ? line.current : '')
export const creditOf = (line: StatementLine) => (isDebit(line) ? '' : line.current)

export function particulars({ type, statement_no, mode, o_date, o_bank, o_number, remarks }: StatementLine): string[] {
  const instrument = type === 'payment' ? [mode, toDate(o_date) && o_date, o_bank, o_number] : []
  return [statement_no, ...instrument, remarks].filter(Boolean).map(String)
}

export const LEDGER_COLUMNS: Column<StatementLine>[] = [
  dateColumn('date', LANG.DATE),
  {
    key: 'type_of_payment',
    label: LANG.TRANSACTION_TYPE,
    text: (line) => relabelled(line.type_of_payment ?? (isBill(line) ? 'DEBIT' : '')),
  },
  amountColumn('debit', LANG.DEBIT_SIDE, debitOf),
  amountColumn('credit', LANG.CREDIT_SIDE, creditOf),
  amountColumn('balance', LANG.BALANCE),
  {
    key: 'remarks',
    label: LANG.REMARKS,
    wide: true,
    text: (line) => particulars({ ...line, o_date: null, o_bank: null }).join(' · '),
  },
]

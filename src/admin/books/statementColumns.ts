import { toDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { getEntryTypeLabel, type StatementLine } from './statement'

const isBill = ({ type }: StatementLine) => type === 'bill' || type === 'MANUAL_BILL'

const isDebit = (line: StatementLine) => isBill(line) || getEntryTypeLabel(line.type_of_payment ?? '') === 'DEBIT'
export const getDebit = (line: StatementLine) => (isDebit(line) ? line.current : '')
export const getCredit = (line: StatementLine) => (isDebit(line) ? '' : line.current)

export function describeStatementLine({
  type,
  statement_no,
  mode,
  o_date,
  o_bank,
  o_number,
  remarks,
}: StatementLine): string[] {
  const paymentDetails = type === 'payment' ? [mode, toDate(o_date) && o_date, o_bank, o_number] : []
  return [statement_no, ...paymentDetails, remarks].filter(Boolean).map(String)
}

export const STATEMENT_COLUMNS: Column<StatementLine>[] = [
  dateColumn('date', LANG.DATE),
  {
    key: 'type_of_payment',
    label: LANG.TRANSACTION_TYPE,
    text: (line) => getEntryTypeLabel(line.type_of_payment ?? (isBill(line) ? 'DEBIT' : '')),
  },
  amountColumn('debit', LANG.DEBIT_SIDE, getDebit),
  amountColumn('credit', LANG.CREDIT_SIDE, getCredit),
  amountColumn('balance', LANG.BALANCE),
  {
    key: 'remarks',
    label: LANG.REMARKS,
    wide: true,
    text: (line) => describeStatementLine({ ...line, o_date: null, o_bank: null }).join(' · '),
  },
]

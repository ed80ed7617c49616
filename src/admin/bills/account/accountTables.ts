import type { Payment } from '@/admin/books/payment'
import { relabelled, type StatementLine } from '@/admin/books/statement'
import { formatDate } from '@/common/format/dates'
import { sum } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Fact } from '@/common/ui/fact'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import type { Reading } from './BilledUnitController'

const isDebit = ({ type, type_of_payment }: StatementLine) => type !== 'payment' || type_of_payment === 'DEBIT'

export const TRANSACTION_COLUMNS: Column<StatementLine>[] = [
  { key: 'date', label: LANG.DATE, text: ({ date }) => formatDate(date) },
  { key: 'type_of_payment', label: LANG.TRANSACTION_TYPE },
  amountColumn('debit', LANG.DEBIT, (line: StatementLine) => (isDebit(line) ? line.current : undefined)),
  amountColumn('credit', LANG.CREDIT, (line: StatementLine) => (isDebit(line) ? undefined : line.current)),
  amountColumn('balance', LANG.BALANCE),
  { key: 'remarks', label: LANG.REMARKS, wide: true },
]

export const PAYMENT_COLUMNS: Column<Payment>[] = [
  { key: 'transaction_date_time', label: LANG.DATE, text: (payment) => formatDate(payment.transaction_date_time) },
  { key: 'sequence_no', label: LANG.RECEIPT_NO },
  { key: 'type', label: LANG.TRANSACTION_TYPE, text: ({ type }) => relabelled(type ?? '') },
  { key: 'mode', label: LANG.MODE },
  amountColumn('total', LANG.AMOUNT, ({ amount, tax }: Payment) => sum([amount, tax])),
  { key: 'remarks', label: LANG.REMARKS, wide: true },
]

export const readingFacts = ({ date_time, grid, dg }: Reading = {}): Fact[] => [
  [LANG.DATE, formatDate(date_time)],
  [LANG.GRID_READING, grid],
  [LANG.DG_READING, dg],
]

import { banks } from '@/admin/books/bank'
import type { Payment } from '@/admin/books/payment'
import { relabelled } from '@/admin/books/statement'
import { findPlan } from '@/admin/books/usablePlans'
import { formatDate } from '@/common/format/dates'
import { amount } from '@/common/format/money'
import { webAddress } from '@/common/http/address'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'

export const isReturned = ({ status }: Payment) => status === 'RETURNED'

export const typeOf = ({ type_of_payment, type }: Payment) => relabelled(type_of_payment ?? type ?? '')

const dateColumn = (key: 'transaction_date_time' | 'o_date', label: string): Column<Payment> => ({
  key,
  label,
  text: (payment) => formatDate(payment[key]),
})

const bankColumn = (label: string): Column<Payment> => ({
  key: 'bank',
  label,
  text: ({ o_bank }) => banks.nameOf(o_bank),
})

const DATE = dateColumn('transaction_date_time', LANG.TRANSACTION_DATE)
const AMOUNT = amountColumn<Payment>('amount', LANG.AMOUNT)
const TAX = amountColumn<Payment>('tax', LANG.TAX, ({ tax }) => amount(tax))
const REMARKS: Column<Payment> = { key: 'remarks', label: LANG.REMARKS, wide: true }

export const PAYMENT_COLUMNS: Column<Payment>[] = [
  DATE,
  { key: 'flat_no', label: LANG.UNIT_NO, hidden: true },
  AMOUNT,
  TAX,
  { key: 'type', label: LANG.TXN_TYPE, text: typeOf },
  { key: 'mode', label: LANG.TXN_MODE },
  { key: 'o_number', label: LANG.CHEQUE_TAX_NO },
  dateColumn('o_date', LANG.CHEQUE_TAX_DATE),
  bankColumn(LANG.CHEQUE_TXN_BANK),
  {
    key: 'deposited',
    label: LANG.BANK_NAME,
    text: ({ type, data }) => (type === 'PAYMENT' && data?.debit_credit_data?.name) || '',
  },
  REMARKS,
  {
    key: 'bounced',
    label: LANG.CHEQUE_BOUNCED_DATE,
    text: (payment) => (isReturned(payment) ? formatDate(payment.updated_at) : ''),
    hidden: true,
  },
  { key: 'plan', label: LANG.BILL_PLAN, text: (row) => findPlan(row.bill_type ?? undefined)?.name ?? '', hidden: true },
  {
    key: 'url',
    label: LANG.FILE,
    text: ({ url }) => (url ? LANG.PDF : ''),
    href: ({ url }) => webAddress(url),
    hidden: true,
  },
]

export const UNCLEARED_COLUMNS: Column<Payment>[] = [
  DATE,
  AMOUNT,
  TAX,
  { key: 'status', label: LANG.STATUS },
  { key: 'mode', label: LANG.TXN_TYPE },
  { key: 'o_number', label: LANG.CHEQUE_NO },
  dateColumn('o_date', LANG.CHEQUE_DATE),
  bankColumn(LANG.CHEQUE_BANK),
  REMARKS,
]

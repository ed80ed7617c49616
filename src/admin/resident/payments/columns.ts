/*
 * Defines the columns for a unit's payments and for its uncleared ones. Most are shared columns
 * from `COLUMN`, some of them with another label or text. Spreading copies a shared column before
 * it is changed, so other lists that use it keep theirs.
 */
import { getEntryTypeLabel } from '@/admin/books/statement'
import { COLUMN, hideColumn } from '@/admin/payments/list/columns'
import type { PaymentRow } from '@/admin/payments/paymentRow'
import { parseAmount } from '@/common/format/money'
import { toWebAddress } from '@/common/http/address'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'

/**
 * `type` counts only if `type_of_payment` is null or missing. An empty `type_of_payment` is kept,
 * because `??` doesn't skip it.
 */
export const getPaymentType = ({ type_of_payment, type }: PaymentRow) =>
  getEntryTypeLabel(type_of_payment ?? type ?? '')

const TAX_COLUMN = amountColumn<PaymentRow>('tax', LANG.TAX, ({ tax }) => parseAmount(tax))

export const PAYMENT_COLUMNS: Column<PaymentRow>[] = [
  COLUMN.date,
  hideColumn<PaymentRow>(COLUMN.unit),
  COLUMN.amount,
  { ...COLUMN.bank, label: LANG.CHEQUE_TXN_BANK },
  COLUMN.mode,
  { ...COLUMN.type, text: getPaymentType },
  COLUMN.number,
  COLUMN.chequeDate,
  // A debit or credit note is booked to an account that is not a bank, so its cell stays empty.
  { ...COLUMN.deposit, label: LANG.BANK_NAME, text: (row) => (row.type === 'PAYMENT' ? COLUMN.deposit.text(row) : '') },
  COLUMN.remarks,
  TAX_COLUMN,
  hideColumn(COLUMN.bounceDate),
  hideColumn<PaymentRow>(COLUMN.plan),
  {
    key: 'url',
    label: LANG.FILE,
    // Without a file address, the cell stays empty. The column starts hidden and isn't printed.
    text: ({ url }) => (url ? LANG.PDF : ''),
    href: ({ url }) => toWebAddress(url),
    printed: false,
    hidden: true,
  },
]

/**
 * The reference, date and bank columns are labelled for cheques here, while their values still
 * come from the shared columns.
 */
export const UNCLEARED_COLUMNS: Column<PaymentRow>[] = [
  COLUMN.date,
  COLUMN.amount,
  TAX_COLUMN,
  COLUMN.status,
  { ...COLUMN.mode, label: LANG.TXN_TYPE },
  { ...COLUMN.number, label: LANG.CHEQUE_NO },
  { ...COLUMN.chequeDate, label: LANG.CHEQUE_DATE },
  { ...COLUMN.bank, label: LANG.BANK_OF_CHEQUE },
  COLUMN.remarks,
]

import { charges } from '@/admin/books/charge'
import { parseAmount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import { COLUMN } from '../list/columns'
import type { PaymentRow } from '../paymentRow'

const STATUS_COLUMN = { ...COLUMN.status, label: LANG.TXN_STATUS }

/** `charge_data` also contains charges that are not paid. Their amounts are 0, so they are left out. */
const getPaidChargeNames = ({ charge_data }: PaymentRow) =>
  Object.entries(charge_data ?? {})
    .filter(([, item]) => parseAmount(item?.amt) || parseAmount(item?.tax))
    .map(([id]) => charges.getName(id))
    .filter(Boolean)
    .join(', ')

export const PARKED_PAYMENT_COLUMNS: Column<PaymentRow>[] = [
  ...[COLUMN.unit, COLUMN.date, COLUMN.amount, COLUMN.mode, STATUS_COLUMN, COLUMN.type],
  ...[COLUMN.number, COLUMN.chequeDate, COLUMN.deposit, COLUMN.remarks],
  { key: 'charges', label: LANG.CHARGE, text: getPaidChargeNames },
  { ...COLUMN.bounceDate, label: LANG.BOUNCED_DATE },
  COLUMN.bank,
  { ...COLUMN.customer, label: LANG.NAME },
]

export const PARKED_NOTE_COLUMNS: Column<PaymentRow>[] = [
  ...[COLUMN.unit, COLUMN.date, COLUMN.amount, COLUMN.tax, STATUS_COLUMN, COLUMN.type],
  { ...COLUMN.deposit, label: LANG.BANK },
  COLUMN.remarks,
]

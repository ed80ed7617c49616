import type { Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

/** An amount that is booked to a unit's account without a bill or a payment. */
export interface Adjustment {
  id: number
  transaction_date: string
  amount: Amount
  flat_no: string
  remarks?: string | null
}

export const createAdjustmentColumns = (viewer: 'administrator' | 'resident'): Column<Adjustment>[] => [
  dateColumn('transaction_date', LANG.DATE),
  amountColumn('amount', LANG.AMOUNT),
  { key: 'flat_no', label: LANG.FLAT_NO_LABEL, hidden: viewer === 'resident' },
  { key: 'remarks', label: LANG.REMARKS, wide: true, hidden: viewer === 'administrator' },
]

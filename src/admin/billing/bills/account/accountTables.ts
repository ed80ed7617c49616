/*
 * Lays out the payments and the meter reading of one unit for display, the payments as table
 * columns and the reading as pairs of label and formatted value.
 */
import type { Payment } from '@/admin/books/payment'
import { getEntryTypeLabel } from '@/admin/books/statement'
import { formatReading } from '@/admin/meters/readingRecord'
import { formatDate } from '@/common/format/dates'
import { sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Fact } from '@/common/ui/fact'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import type { Reading } from './BilledUnitController'

export const PAYMENT_COLUMNS: Column<Payment>[] = [
  dateColumn('transaction_date_time', LANG.DATE),
  { key: 'sequence_no', label: LANG.RECEIPT_NO },
  { key: 'type', label: LANG.TRANSACTION_TYPE, text: ({ type }) => getEntryTypeLabel(type ?? '') },
  { key: 'mode', label: LANG.MODE },
  amountColumn('total', LANG.AMOUNT, ({ amount, tax }: Payment) => sumAmounts([amount, tax])),
  { key: 'remarks', label: LANG.REMARKS, wide: true },
]

/**
 * The default `{}` allows a call with `undefined`, which is what `BilledUnitController.reading`
 * holds until a reading has arrived. The three labels are returned even then.
 */
export const getReadingFacts = ({ date_time, grid, dg }: Reading = {}): Fact[] => [
  [LANG.DATE, formatDate(date_time)],
  [LANG.GRID_READING, formatReading(grid)],
  [LANG.DG_READING, formatReading(dg)],
]

import { getBillTotal, getCurrentTotal, type Bill } from '@/admin/books/bill'
import { getPlanName } from '@/admin/books/usablePlans'
import { fullmonthyear } from '@/common/format/billingMonths'
import { LANG } from '@/common/language/texts'
import { getUnitLabel } from '@/common/society/records'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

const COMMON_COLUMNS: Column<Bill>[] = [
  { key: 'flat_no', label: LANG.UNIT_NO, text: getUnitLabel },
  amountColumn<Bill>('cur_amt', LANG.CURRENT_BILL_AMOUNT),
  amountColumn<Bill>('cur_tax', LANG.CURRENT_TAX),
  amountColumn<Bill>('total_amount', LANG.TOTAL_CURRENT_AMOUNT, getCurrentTotal),
  dateColumn('billing_month', LANG.BILL_MONTH, fullmonthyear),
]

const PDF_COLUMN: Column<Bill> = {
  key: 'url',
  label: LANG.PDF,
  text: ({ url }) => (url ? LANG.PDF : ''),
  href: ({ url }) => url ?? undefined,
  exportValue: ({ url }) => url ?? '',
  printed: false,
}

export const BILL_COLUMNS: Column<Bill>[] = [
  ...COMMON_COLUMNS,
  dateColumn('bill_due_date', LANG.DUE_DATE),
  PDF_COLUMN,
  { key: 'plan', label: LANG.BILL_PLAN, text: ({ bill_type }) => getPlanName(bill_type) },
  amountColumn<Bill>('total', LANG.TOTAL_BILL_AMOUNT, getBillTotal),
  { key: 'bill_no', label: LANG.BILL_NO },
]

export const TRANSFERRED_COLUMNS: Column<Bill>[] = [...COMMON_COLUMNS, dateColumn('bill_date', LANG.DATE), PDF_COLUMN]

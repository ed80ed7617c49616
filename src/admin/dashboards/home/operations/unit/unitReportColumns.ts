import { banks } from '@/admin/books/bank'
import { getBillTotal, getCurrentTotal, type Bill } from '@/admin/books/bill'
import { charges, type Basis } from '@/admin/books/charge'
import type { Payment } from '@/admin/books/payment'
import { getEntryTypeLabel } from '@/admin/books/statement'
import { VehicleType, type VehicleRow } from '@/admin/customers/vehicles/vehicles/vehicleRecord'
import { fullmonthyear } from '@/common/format/billingMonths'
import { LANG } from '@/common/language/texts'
import { getNameTable } from '@/common/society/globalCons'
import { occupantName } from '@/common/society/userNames'
import { getChoiceLabel } from '@/common/ui/inputs/selection'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

const MONTH_COLUMN: Column<Bill> = {
  key: 'billing_month',
  label: LANG.BILL_MONTH,
  text: (row) => fullmonthyear(row.billing_month),
}

export const colBill: Column<Bill>[] = [
  MONTH_COLUMN,
  amountColumn<Bill>('current', LANG.CURRENT_AMOUNT, getCurrentTotal),
  amountColumn('arears', LANG.ARREAR),
  amountColumn<Bill>('total', LANG.TOTAL_AMOUNT, getBillTotal),
  dateColumn('bill_due_date', LANG.DUE_DATE),
]

/** A bill stores each reading under the id of the charge that was calculated from it. */
export const findReading = ({ readings }: Bill, register: Basis) =>
  Object.entries(readings ?? {}).find(([id]) => charges.findById(id)?.unit_column === register)?.[1]

const createReadingColumn = (register: Basis, position: 'prev' | 'curr', label: string) =>
  amountColumn<Bill>(`${register}.${position}`, label, (bill) => findReading(bill, register)?.[position])

export const colCon: Column<Bill>[] = [
  dateColumn('bill_date', LANG.DATE),
  MONTH_COLUMN,
  createReadingColumn('GRID', 'prev', LANG.GRID_RGW_PREV),
  createReadingColumn('GRID', 'curr', LANG.GRID_RDG_CURR),
  createReadingColumn('DG', 'prev', LANG.DG_PREV),
  createReadingColumn('DG', 'curr', LANG.DG_CURR),
]

const DATE_COLUMN = dateColumn<Payment>('transaction_date_time', LANG.DATE)
const AMOUNT_COLUMN = amountColumn<Payment>('amount', LANG.AMOUNT)
const TAX_COLUMN = amountColumn<Payment>('tax', LANG.TAX)
const MODE_COLUMN: Column<Payment> = { key: 'mode', label: LANG.PAYMENT_MODE }
const TYPE_COLUMN: Column<Payment> = {
  key: 'type',
  label: LANG.TRANSACTION_TYPE,
  text: ({ type }) => getEntryTypeLabel(type),
}
const CHEQUE_NO_COLUMN: Column<Payment> = { key: 'o_number', label: LANG.CHEQUE_NO }
const CHEQUE_DATE_COLUMN = dateColumn<Payment>('o_date', LANG.CHEQUE_DATE)
const REMARKS_COLUMN: Column<Payment> = { key: 'remarks', label: LANG.REMARKS, wide: true }

export const ENTRY_COLUMNS: Column<Payment>[] = [
  { key: 'name', label: LANG.NAME, text: ({ user_id }) => (user_id ? occupantName(user_id) : '') },
  { key: 'flat_no', label: LANG.UNIT_NO },
  ...[DATE_COLUMN, AMOUNT_COLUMN, TAX_COLUMN, MODE_COLUMN, TYPE_COLUMN, CHEQUE_NO_COLUMN, CHEQUE_DATE_COLUMN],
  { key: 'o_bank', label: LANG.BANK, text: ({ o_bank }) => banks.getName(o_bank) },
  { key: 'sequence_no', label: LANG.STATEMENT_NO },
  {
    key: 'bill_type',
    label: LANG.BILL_PLAN,
    text: ({ bill_type }) => getNameTable('billTypeById')[bill_type ?? ''] ?? '',
  },
]

export const colPay: Column<Payment>[] = [
  DATE_COLUMN,
  AMOUNT_COLUMN,
  MODE_COLUMN,
  { key: 'status', label: LANG.STATUS },
]

export const colAdj: Column<Payment>[] = [DATE_COLUMN, TYPE_COLUMN, AMOUNT_COLUMN, REMARKS_COLUMN]

export type ReturnedCheque = Payment & { bounce_date?: string | null; replacement_id?: number | null }

export const RETURNED_CHEQUE_COLUMNS: Column<ReturnedCheque>[] = [
  { key: 'flat_no', label: LANG.FLAT_NO },
  { ...DATE_COLUMN, label: LANG.TRANSACTION_DATE },
  ...[CHEQUE_DATE_COLUMN, CHEQUE_NO_COLUMN, AMOUNT_COLUMN, TAX_COLUMN],
  dateColumn('bounce_date', LANG.CHEQUE_BOUNCE_DATE),
  REMARKS_COLUMN,
  { key: 'replacement_id', label: LANG.REPLACED, text: ({ replacement_id }) => (replacement_id ? LANG.YES : LANG.NO) },
]

export const VEHICLE_COLUMNS: Column<VehicleRow>[] = [
  { key: 'vehicle_no', label: LANG.VEHICLE_NO },
  { key: 'vehicle_type', label: LANG.TYPE, text: (row) => getChoiceLabel(VehicleType, row.vehicle_type ?? '') },
  { key: 'slot_number', label: LANG.SLOT_NO },
  { key: 'rf_id', label: LANG.RFID_NO },
]

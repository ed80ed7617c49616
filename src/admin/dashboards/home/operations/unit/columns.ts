import { banks } from '@/admin/books/bank'
import { getBillTotal, getCurrentTotal, type Bill } from '@/admin/books/bill'
import { charges, type Basis } from '@/admin/books/charge'
import type { Payment } from '@/admin/books/payment'
import { getEntryTypeLabel } from '@/admin/books/statement'
import { VehicleType, type VehicleRow } from '@/admin/customers/vehicles/vehicles/vehicleRecord'
import { fullmonthyear } from '@/common/format/billingMonths'
import { LANG } from '@/common/language/texts'
import { getNames } from '@/common/society/globalCons'
import { occupantName } from '@/common/society/userNames'
import { getChoiceLabel } from '@/common/ui/inputs/selection'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

const MONTH: Column<Bill> = {
  key: 'billing_month',
  label: LANG.BILL_MONTH,
  text: (row) => fullmonthyear(row.billing_month),
}

export const colBill: Column<Bill>[] = [
  MONTH,
  amountColumn<Bill>('current', LANG.CURRENT_AMOUNT, getCurrentTotal),
  amountColumn('arears', LANG.ARREAR),
  amountColumn<Bill>('total', LANG.TOTAL_AMOUNT, getBillTotal),
  dateColumn('bill_due_date', LANG.DUE_DATE),
]

/** A bill keeps its readings by the charge that was worked out from them. */
export const readingOf = ({ readings }: Bill, register: Basis) =>
  Object.entries(readings ?? {}).find(([id]) => charges.findById(id)?.unit_column === register)?.[1]

const reading = (register: Basis, end: 'prev' | 'curr', label: string) =>
  amountColumn<Bill>(`${register}.${end}`, label, (bill) => readingOf(bill, register)?.[end])

export const colCon: Column<Bill>[] = [
  dateColumn('bill_date', LANG.DATE),
  MONTH,
  reading('GRID', 'prev', LANG.GRID_RGW_PREV),
  reading('GRID', 'curr', LANG.GRID_RDG_CURR),
  reading('DG', 'prev', LANG.DG_PREV),
  reading('DG', 'curr', LANG.DG_CURR),
]

const DATE = dateColumn<Payment>('transaction_date_time', LANG.DATE)
const AMOUNT = amountColumn<Payment>('amount', LANG.AMOUNT)
const TAX = amountColumn<Payment>('tax', LANG.TAX)
const MODE: Column<Payment> = { key: 'mode', label: LANG.PAYMENT_MODE }
const TYPE: Column<Payment> = { key: 'type', label: LANG.TRANSACTION_TYPE, text: ({ type }) => getEntryTypeLabel(type) }
const CHEQUE_NO: Column<Payment> = { key: 'o_number', label: LANG.CHEQUE_NO }
const CHEQUE_DATE = dateColumn<Payment>('o_date', LANG.CHEQUE_DATE)
const REMARKS: Column<Payment> = { key: 'remarks', label: LANG.REMARKS, wide: true }

export const col: Column<Payment>[] = [
  { key: 'name', label: LANG.NAME, text: ({ user_id }) => (user_id ? occupantName(user_id) : '') },
  { key: 'flat_no', label: LANG.UNIT_NO },
  ...[DATE, AMOUNT, TAX, MODE, TYPE, CHEQUE_NO, CHEQUE_DATE],
  { key: 'o_bank', label: LANG.BANK, text: ({ o_bank }) => banks.getName(o_bank) },
  { key: 'sequence_no', label: LANG.STATEMENT_NO },
  { key: 'bill_type', label: LANG.BILL_PLAN, text: ({ bill_type }) => getNames('billTypeById')[bill_type ?? ''] ?? '' },
]

export const colPay: Column<Payment>[] = [DATE, AMOUNT, MODE, { key: 'status', label: LANG.STATUS }]

export const colAdj: Column<Payment>[] = [DATE, TYPE, AMOUNT, REMARKS]

export type ReturnedCheque = Payment & { bounce_date?: string | null; replacement_id?: number | null }

export const head: Column<ReturnedCheque>[] = [
  { key: 'flat_no', label: LANG.FLAT_NO },
  { ...DATE, label: LANG.TRANSACTION_DATE },
  ...[CHEQUE_DATE, CHEQUE_NO, AMOUNT, TAX],
  dateColumn('bounce_date', LANG.CHEQUE_BOUNCE_DATE),
  REMARKS,
  { key: 'replacement_id', label: LANG.REPLACED, text: ({ replacement_id }) => (replacement_id ? LANG.YES : LANG.NO) },
]

export const colVehicles: Column<VehicleRow>[] = [
  { key: 'vehicle_no', label: LANG.VEHICLE_NO },
  { key: 'vehicle_type', label: LANG.TYPE, text: (row) => getChoiceLabel(VehicleType, row.vehicle_type ?? '') },
  { key: 'slot_number', label: LANG.SLOT_NO },
  { key: 'rf_id', label: LANG.RFID_NO },
]

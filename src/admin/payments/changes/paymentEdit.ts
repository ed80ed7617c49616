// Editing a payment: the form's initial values, the checks and the request body.
import type { Bill } from '@/admin/books/bill'
import type { Payment } from '@/admin/books/payment'
import { getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import { parseJsonFields } from '@/common/society/jsonFields'
import { isFlagSet } from '@/common/society/records'
import type { Check } from '@/common/ui/inputs/checks'
import { parseNumber } from '@/common/ui/inputs/fields'
import type { NoteAccount } from '../entry/notes/noteAccount'
import { isChequeOrDD, needsBankDetailsBySetting } from '../entry/paymentEntry'

export interface PaymentEdit {
  mode: string
  o_number: string
  o_bank?: number
  o_date: string
  transaction_date_time: string
  reconciliation_date: string
  bill_type?: number
  payment_discount?: number
  remarks: string
  bill_excluded: boolean
  /** The next three fields contain ids. The request body contains the complete records instead. */
  account?: number
  bill: number[]
  payments: number[]
}

/** The payment, and the lists of choices for its form. If the payment is waiting for approval, the lists are empty. */
export interface EditData {
  payment: Payment
  isParked?: boolean
  accounts: readonly NoteAccount[]
  userLastBills: readonly Bill[]
  allPayments: readonly Payment[]
}

const P_TYPE_BY_MODE: Record<string, string> = { DEBIT: 'DR', CREDIT: 'CR' }

const MODES_WITH_TRANSACTION_NUMBER = ['ONLINE', 'NEFT', 'RTGS', 'DEBIT CREDIT CARD']

export const isDebitOrCreditNoteMode = (mode: string) => Object.hasOwn(P_TYPE_BY_MODE, mode)

export const isCashOrOther = (mode: string) => mode === 'CASH' || mode === 'OTHER'

const getIds = (list: unknown): unknown[] => Object.values(list ?? []).flatMap((one) => one?.id ?? one ?? [])

const filterByIds = <Row extends { id: number }>(rows: readonly Row[], ids: readonly unknown[]) =>
  rows.filter(({ id }) => ids.some((one) => isSameId(one, id)))

export function setPaymentEditData({ payment, isParked, userLastBills, allPayments }: EditData): PaymentEdit {
  const { mode, data } = payment
  const hasNoCheque = isCashOrOther(mode) || (isParked && isDebitOrCreditNoteMode(mode))
  return {
    mode,
    o_number: payment.o_number ?? '',
    o_bank: parseNumber(payment.o_bank) || undefined,
    o_date: hasNoCheque ? today() : getYMD(payment.o_date),
    transaction_date_time: getYMD(payment.transaction_date_time),
    reconciliation_date: getYMD(payment.reconciliation_date),
    bill_type: parseNumber(payment.bill_type),
    payment_discount: parseNumber(data?.payment_discount),
    remarks: payment.remarks ?? '',
    bill_excluded: isFlagSet(payment.bill_excluded),
    account: parseNumber(data?.debit_credit_data?.id),
    bill: filterByIds(userLastBills, getIds(data?.bill)).map(({ id }) => id),
    payments: filterByIds(allPayments, getIds(data?.payments)).map(({ id }) => id),
  }
}

/** Checks the cheque or transaction details. Debit and credit notes have none. */
export function createEditChecks({ mode, o_number, o_bank, o_date }: PaymentEdit, isParked = false): Check[] {
  if (isDebitOrCreditNoteMode(mode)) return []
  const needsAllDetails = needsBankDetailsBySetting(mode) || isChequeOrDD(mode)
  const allDetailsText = LANG['TRANSACTION/CHEQUE_NO_BANK_NAME_IS_COMPULSORY']
  const dateAndBankText = LANG.CHEQUE_DATE_AND_BANK_IS_COMPULSORY_IN_CASE_OF_CHEQUE_PAYMENT
  return [
    [isParked && !o_bank, dateAndBankText, 'o_bank'],
    [isParked && !o_date, dateAndBankText, 'o_date'],
    [isParked && !o_number, LANG.CHEQUE_NO_IS_COMPULSORY_IN_CASE_OF_CHEQUE_PAYMENT, 'o_number'],
    [needsAllDetails && !o_number, allDetailsText, 'o_number'],
    [needsAllDetails && !o_bank, allDetailsText, 'o_bank'],
    [needsAllDetails && !o_date, allDetailsText, 'o_date'],
    [MODES_WITH_TRANSACTION_NUMBER.includes(mode) && !o_number, LANG.TRANSACTION_NO_IS_COMPULSORY, 'o_number'],
  ]
}

/**
 * Returns null for each field that a payment of this mode doesn't have. If a debit or credit note is waiting for
 * approval, also returns its type, because the person may have changed it.
 */
function getFieldsForPaymentMode(mode: string, isParked?: boolean): object {
  const clearedChequeFields = { o_bank: null, o_number: null }
  if (isParked && isDebitOrCreditNoteMode(mode))
    return { ...clearedChequeFields, o_date: null, type: mode, p_type: P_TYPE_BY_MODE[mode] }
  if (mode === 'CASH') return { ...clearedChequeFields, o_date: null, debit_credit_data: null }
  return mode === 'OTHER' ? clearedChequeFields : {}
}

/**
 * Bills can be chosen if the payment was stored with bills. This includes debit and credit notes without a bill,
 * because they are stored with a placeholder for a bill.
 */
export const canSettleBills = ({ data }: Payment) => Object.keys(data?.bill ?? []).length > 0

/** Returns the debit notes that the person has chosen, and the stored debit notes that the form could not offer. */
function applyChosenDebitNotes({ payment, allPayments }: EditData, chosenIds: readonly number[]) {
  const storedDebitNotes = payment.data?.payments
  // A payment across several plans has a map by plan instead of a list. The map is sent back unchanged.
  if (!Array.isArray(storedDebitNotes) || !allPayments.length) return storedDebitNotes
  return [
    ...storedDebitNotes.filter((one) => !filterByIds(allPayments, getIds([one])).length),
    ...filterByIds(allPayments, chosenIds),
  ]
}

/** The chosen bills. If the plan was changed, bills of other plans are left out. */
function getChosenBillsOfPlan({ payment, userLastBills }: EditData, { bill: billIds, bill_type: plan }: PaymentEdit) {
  const hasNewPlan = plan && !isSameId(plan, payment.bill_type)
  return filterByIds(userLastBills, billIds).filter(({ bill_type }) => !hasNewPlan || isSameId(bill_type ?? plan, plan))
}

/**
 * If a debit or credit note has no bill, its list of bills contains a placeholder: a record with the customer but
 * without an id. A chosen bill replaces this placeholder.
 */
const getCustomerPlaceholders = ({ data }: Payment) => parseJsonList(data?.billdata).filter((one) => !one.id)

/**
 * The receipt of a debit or credit note takes the customer from `bill_data` of the first bill. The list of bills
 * contains this field as JSON text, so it is parsed here.
 */
const parseFirstBillData = ([first, ...others]: Bill[]) =>
  first ? [parseJsonFields<Bill>(first, ['bill_data']), ...others] : []

export function setPaymentEditDataForPost(editData: EditData, edit: PaymentEdit) {
  const { payment, isParked, accounts } = editData
  const { mode, remarks, transaction_date_time } = edit
  const chosenBills = getChosenBillsOfPlan(editData, edit)
  const bills = isDebitOrCreditNoteMode(mode) ? parseFirstBillData(chosenBills) : chosenBills
  const billdata = bills.length || !isDebitOrCreditNoteMode(mode) ? bills : getCustomerPlaceholders(payment)
  // The stored account is added to the list, because `accounts` may not contain it. It may no longer be offered, or it
  // was created from a charge.
  const account = [payment.data?.debit_credit_data, ...accounts].find((one) => one && isSameId(one.id, edit.account))
  return {
    ...{ id: payment.id, society_id: payment.society_id, mode, remarks, transaction_date_time },
    o_bank: edit.o_bank ?? null,
    o_number: edit.o_number || null,
    o_date: edit.o_date || null,
    reconciliation_date: edit.reconciliation_date || null,
    bill_type: edit.bill_type ?? null,
    payment_discount: edit.payment_discount ?? null,
    bill_excluded: String(Number(edit.bill_excluded)),
    debit_credit_data: account ?? null,
    ...(billdata.length > 0 && { bill: billdata.map((one) => one?.id ?? null), billdata }),
    payments: applyChosenDebitNotes(editData, edit.payments),
    ...getFieldsForPaymentMode(mode, isParked),
  }
}

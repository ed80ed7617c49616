import { addChoiceIfMissing } from '@/admin/blocks/labels'
import { banks } from '@/admin/books/bank'
import { toBillChoice } from '@/admin/books/bill'
import { findPlan, getPlanChoices } from '@/admin/books/usablePlans'
import { LANG } from '@/common/language/texts'
import type { Field, Fields } from '@/common/ui/inputs/fields'
import { toChoices } from '@/common/ui/inputs/selection'
import { needsBankDetailsBySetting, PAYMENT_MODES } from '../entry/paymentEntry'
import { describePayment } from '../list/columns'
import {
  isDebitOrCreditNoteMode,
  isCashOrOther,
  setPaymentEditData,
  canSettleBills,
  type EditData,
  type PaymentEdit,
} from './paymentEdit'

const PARKED_MODES = ['CHEQUE', 'DEBIT', 'CREDIT']

function getAccountChoicesWithStored({ payment, accounts }: EditData) {
  const storedAccount = payment.data?.debit_credit_data
  const names = new Map(
    [...accounts, ...(storedAccount ? [storedAccount] : [])].map(({ id, name }) => [Number(id), name]),
  )
  return [...names].map(([value, label]) => ({ value, label }))
}

function createFieldsWithoutValues(editData: EditData): Record<keyof PaymentEdit, Field<PaymentEdit>> {
  const { payment, isParked, accounts, userLastBills, allPayments } = editData
  const isDebitOrCreditNote = isDebitOrCreditNoteMode(payment.mode)
  const modeChoices = addChoiceIfMissing(toChoices(isParked ? PARKED_MODES : PAYMENT_MODES), payment.mode)
  const hasCheque = ({ mode }: PaymentEdit) =>
    !isDebitOrCreditNoteMode(mode) && (isParked || !isCashOrOther(mode) || needsBankDetailsBySetting(mode))
  const billChoices = userLastBills.map(toBillChoice)
  const debitNoteChoices = allPayments.map((debit) => ({ value: debit.id, label: describePayment(debit) }))
  return {
    mode: {
      type: 'choice',
      label: LANG.PAYMENT_MODE,
      choices: modeChoices,
      isVisible: () => isParked || !isDebitOrCreditNote,
    },
    o_number: { type: 'text', label: LANG.CHEQUE_TAX_NO, isVisible: hasCheque },
    o_bank: { type: 'search', label: LANG.BANK_NAME, choices: banks.choices, isVisible: hasCheque },
    o_date: { type: 'date', label: LANG.CHEQUE_TAX_DATE, isVisible: hasCheque },
    transaction_date_time: { type: 'date', label: LANG.TRANSACTION_DATE, required: true },
    reconciliation_date: { type: 'date', label: LANG.RECONCILIATION_DATE },
    bill_type: {
      type: 'choice',
      label: LANG.BILL_PLAN,
      choices: addChoiceIfMissing(getPlanChoices(), payment.bill_type, findPlan(payment.bill_type)?.name),
      isVisible: () => getPlanChoices().length,
    },
    account: {
      type: 'search',
      label: isDebitOrCreditNote ? LANG.ACCOUNT_HEAD : LANG.BANK_DEPOSIT,
      choices: getAccountChoicesWithStored(editData),
      isVisible: ({ mode }) => accounts.length && mode !== 'CASH',
    },
    payment_discount: { type: 'amount', label: LANG.PAYMENT_DISCOUNT },
    bill: {
      type: 'many',
      label: LANG.AGAINST_BILLS,
      choices: billChoices,
      isVisible: () => billChoices.length && canSettleBills(payment),
    },
    payments: {
      type: 'many',
      label: LANG.AGAINST_DEBIT_NOTES,
      choices: debitNoteChoices,
      isVisible: () => debitNoteChoices.length && payment.data?.payments,
    },
    remarks: { type: 'text', label: LANG.REMARKS, wide: true },
    bill_excluded: { type: 'checkbox', label: LANG.EXCLUDE_FROM_BILLING },
  }
}

export function createEditFieldsWithValues(editData: EditData): Fields {
  const initialForm = setPaymentEditData(editData)
  const filledFields = Object.entries(createFieldsWithoutValues(editData)).map(([name, field]) => [
    name,
    { ...field, initialValue: initialForm[name as keyof PaymentEdit] },
  ])
  return Object.fromEntries(filledFields)
}

import { addStoredChoice } from '@/admin/blocks/labels'
import { banks } from '@/admin/books/bank'
import { toBillChoice } from '@/admin/books/bill'
import { findPlan, getPlanChoices } from '@/admin/books/usablePlans'
import { LANG } from '@/common/language/texts'
import type { Field, Fields } from '@/common/ui/inputs/fields'
import { toChoices } from '@/common/ui/inputs/selection'
import { isCustomMandatoryMode, PAYMENT_MODES } from '../entry/paymentEntry'
import { inWords } from '../list/columns'
import {
  isNoteMode,
  isPlainMode,
  setPaymentEditData,
  takesBills,
  type EditSetting,
  type PaymentEdit,
} from './paymentEdit'

const PARKED_MODES = ['CHEQUE', 'DEBIT', 'CREDIT']

function accountChoices({ payment, accounts }: EditSetting) {
  const held = payment.data?.debit_credit_data
  const names = new Map([...accounts, ...(held ? [held] : [])].map(({ id, name }) => [Number(id), name]))
  return [...names].map(([value, label]) => ({ value, label }))
}

function fieldsOf(setting: EditSetting): Record<keyof PaymentEdit, Field<PaymentEdit>> {
  const { payment, isParked, accounts, userLastBills, allPayments } = setting
  const isNote = isNoteMode(payment.mode)
  const modes = addStoredChoice(toChoices(isParked ? PARKED_MODES : PAYMENT_MODES), payment.mode)
  const hasCheque = ({ mode }: PaymentEdit) =>
    !isNoteMode(mode) && (isParked || !isPlainMode(mode) || isCustomMandatoryMode(mode))
  const bills = userLastBills.map(toBillChoice)
  const debits = allPayments.map((debit) => ({ value: debit.id, label: inWords(debit) }))
  return {
    mode: { type: 'choice', label: LANG.PAYMENT_MODE, choices: modes, isVisible: () => isParked || !isNote },
    o_number: { type: 'text', label: LANG.CHEQUE_TAX_NO, isVisible: hasCheque },
    o_bank: { type: 'search', label: LANG.BANK_NAME, choices: banks.choices, isVisible: hasCheque },
    o_date: { type: 'date', label: LANG.CHEQUE_TAX_DATE, isVisible: hasCheque },
    transaction_date_time: { type: 'date', label: LANG.TRANSACTION_DATE, required: true },
    reconciliation_date: { type: 'date', label: LANG.RECONCILIATION_DATE },
    bill_type: {
      type: 'choice',
      label: LANG.BILL_PLAN,
      choices: addStoredChoice(getPlanChoices(), payment.bill_type, findPlan(payment.bill_type)?.name),
      isVisible: () => getPlanChoices().length,
    },
    account: {
      type: 'search',
      label: isNote ? LANG.ACCOUNT_HEAD : LANG.BANK_DEPOSIT,
      choices: accountChoices(setting),
      isVisible: ({ mode }) => accounts.length && mode !== 'CASH',
    },
    payment_discount: { type: 'amount', label: LANG.PAYMENT_DISCOUNT },
    bill: {
      type: 'many',
      label: LANG.AGAINST_BILLS,
      choices: bills,
      isVisible: () => bills.length && takesBills(payment),
    },
    payments: {
      type: 'many',
      label: LANG.AGAINST_DEBIT_NOTES,
      choices: debits,
      isVisible: () => debits.length && payment.data?.payments,
    },
    remarks: { type: 'text', label: LANG.REMARKS, wide: true },
    bill_excluded: { type: 'checkbox', label: LANG.EXCLUDE_FROM_BILLING },
  }
}

/** Filled with the payment as it is listed. */
export function editFields(setting: EditSetting): Fields {
  const form = setPaymentEditData(setting)
  const filled = Object.entries(fieldsOf(setting)).map(([name, field]) => [
    name,
    { ...field, initialValue: form[name as keyof PaymentEdit] },
  ])
  return Object.fromEntries(filled)
}

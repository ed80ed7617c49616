import { banks } from '@/admin/books/bank'
import { toBillChoice } from '@/admin/books/bill'
import { charges } from '@/admin/books/charge'
import { hasEInvoices } from '@/admin/books/eInvoice'
import type { Payment } from '@/admin/books/payment'
import { isSettingOn } from '@/admin/settings/settingsEntries'
import { formatDate } from '@/common/format/dates'
import { distinguishEqualLabels } from '@/common/format/distinguishEqualLabels'
import { formatMoney } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet } from '@/common/society/records'
import type { Field, FieldsOf } from '@/common/ui/inputs/fields'
import type { CommonPaymentController as Entry } from '../CommonPaymentController'
import {
  isChequeOrDD,
  needsBankDetailsBySetting,
  isDebitOrCreditNote,
  needsInstrumentNumber,
  type PaymentEntry,
} from '../paymentEntry'

type EntryFields = FieldsOf<PaymentEntry>

export const toNumberedChoices = (rows: readonly { id: number; name: string; code?: string | null }[]) =>
  distinguishEqualLabels(rows.map(({ id, name, code }) => ({ value: Number(id), label: name, getDetail: () => code })))

const toPaymentChoices = (payments: Payment[]) =>
  payments.map(({ id, o_number, remarks, transaction_date_time: date, amount }) => ({
    value: id,
    label: [formatDate(date), formatMoney(amount), o_number || remarks].filter(Boolean).join(' · '),
  }))

const createAmountField = (label: string, isShown = true): Field<PaymentEntry> => ({
  type: 'amount',
  label,
  isVisible: () => isShown,
})

function createChoiceField(
  type: Field['type'],
  label: string,
  choices: { value: number; label: string }[],
): Field<PaymentEntry> {
  return { type, label, choices, isVisible: () => choices.length }
}

export const createPlanField = ({ userPlans, plans, planSplit }: Entry): Field<PaymentEntry> => ({
  type: 'choice',
  label: LANG.BILL_PLAN,
  choices: toNumberedChoices(plans),
  required: globalCons.multipleBillType,
  hint: userPlans.hasNoPlans ? LANG.UNIT_HAS_NO_PLAN : undefined,
  isVisible: () => !planSplit.isEnabled && (globalCons.multipleBillType || plans.length > 1),
})

function createPaymentModeFields({ hooks, paymentObj: { mode } }: Entry): EntryFields {
  const needsBank = isChequeOrDD(mode) || needsBankDetailsBySetting(mode)
  const modeChoices = hooks.paymentModes.map((value) => ({ value, label: value }))
  const hasNumber = mode && mode !== 'CASH' && mode !== 'OTHER'
  return {
    mode: { type: 'choice', label: LANG.PAYMENT_MODE, choices: modeChoices, required: true },
    o_number: {
      type: 'text',
      label: LANG.CHEQUE_TAX_NO,
      required: needsInstrumentNumber(mode),
      isVisible: () => hasNumber,
    },
    o_bank: {
      type: 'search',
      label: LANG.BANK_NAME,
      choices: banks.choices,
      required: true,
      isVisible: () => needsBank,
    },
    o_date: { type: 'date', label: LANG.CHEQUE_DATE, required: true, isVisible: () => isChequeOrDD(mode) },
  }
}

function createBillAndDebitNoteFields({ unitAccount, kind, paymentObj }: Entry): EntryFields {
  if (kind === 'DEBIT') return {}
  const billChoices = unitAccount.getNonProvisionalBills(paymentObj.bill_type).map(toBillChoice)
  return {
    billIds: createChoiceField('many', LANG.AGAINST_BILLS, billChoices),
    debitIds: createChoiceField('many', LANG.AGAINST_DEBIT_NOTES, toPaymentChoices(unitAccount.debits.rows)),
  }
}

const createLedgerAccountField = ({ choices, kind, paymentObj }: Entry) => ({
  ...createChoiceField('choice', LANG.SOCIETY_ACCOUNT_OF_ENTRY, toNumberedChoices(choices.getLedgerAccounts(kind))),
  placeholder: (kind === 'PAYMENT' && choices.getDefaultAccountName(paymentObj)) || undefined,
})

const createDepositField = ({ choices, kind }: Entry) =>
  createChoiceField('choice', LANG.BANK_DEPOSIT, toNumberedChoices(choices.noteAccounts.getAccounts(kind)))

const DATE_FIELD = { type: 'date', label: LANG.TRANSACTION_DATE, required: true } as const

function createPaymentFields(entry: Entry): EntryFields {
  const { planSplit, itemWise, unitAccount } = entry
  return {
    amount: createAmountField(LANG.AMOUNT, !planSplit.isEnabled),
    TDS: createAmountField(LANG.TDS, !planSplit.isEnabled),
    ...createPaymentModeFields(entry),
    transaction_date_time: DATE_FIELD,
    account_to: createLedgerAccountField(entry),
    tax: createAmountField(LANG.TAX, itemWise.isEnabled && !planSplit.isEnabled),
    ...createBillAndDebitNoteFields(entry),
    cheque_bounce_id: createChoiceField(
      'choice',
      LANG.REPLACES_CHEQUE,
      toPaymentChoices(unitAccount.returnedCheques.rows),
    ),
  }
}

const createTdsFields = (entry: Entry): EntryFields => ({
  TDS: createAmountField(LANG.TDS),
  ...createPaymentModeFields(entry),
  transaction_date_time: DATE_FIELD,
  noteAccount: { ...createDepositField(entry), label: LANG.ACCOUNT_HEAD },
  ...createBillAndDebitNoteFields(entry),
})

function createNoteFields(entry: Entry): EntryFields {
  const { kind, choices, paymentObj } = entry
  const offeredCharges = hasEInvoices(paymentObj.bill_type)
    ? charges.rows.filter(({ active }) => isFlagSet(active))
    : []
  const hasReference = isSettingOn(choices.settings.value?.reference_date_number)
  return {
    amount: createAmountField(LANG.AMOUNT),
    noteAccount: { ...createDepositField(entry), label: LANG.ACCOUNT_HEAD, required: !paymentObj.charge_id },
    charge_id: createChoiceField('choice', LANG.CHARGE, toNumberedChoices(offeredCharges)),
    cgst: createAmountField(LANG.CGST),
    sgst: createAmountField(LANG.SGST),
    igst: createAmountField(LANG.IGST),
    transaction_date_time: DATE_FIELD,
    due_date: { type: 'date', label: LANG.DUE_DATE, isVisible: () => kind === 'DEBIT' },
    ref_date: { type: 'date', label: LANG.REFRENCE_DATE, isVisible: () => hasReference },
    account_to: createLedgerAccountField(entry),
    ...createBillAndDebitNoteFields(entry),
  }
}

/**
 * The fields are in the order in which a cashier reads them from a cheque. Fields that appear only after the unit's
 * records have loaded come after the date and the account. Otherwise, the date and the account would move while the
 * person clicks them.
 */
export function createEntryFields(entry: Entry): EntryFields {
  const createKindFields = isDebitOrCreditNote(entry.kind)
    ? createNoteFields
    : entry.kind === 'TDS'
      ? createTdsFields
      : createPaymentFields
  return {
    bill_type: createPlanField(entry),
    ...createKindFields(entry),
    remarks: { type: 'text', label: LANG.REMARKS, wide: true },
  }
}

export const createMoreOptionFields = (entry: Entry): EntryFields => ({
  ...(!entry.planSplit.isEnabled && { noteAccount: createDepositField(entry) }),
  payment_discount: createAmountField(LANG.DISCOUNT),
  tax: createAmountField(LANG.TAX, !entry.itemWise.isEnabled && !entry.planSplit.isEnabled),
  R_CGST: createAmountField(LANG.REC_CGST),
  R_SGST: createAmountField(LANG.REC_SGST),
  R_IGST: createAmountField(LANG.REC_IGST),
})

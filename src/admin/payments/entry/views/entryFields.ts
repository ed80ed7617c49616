import { banks } from '@/admin/books/bank'
import { toBillChoice } from '@/admin/books/bill'
import { charges } from '@/admin/books/charge'
import { hasEInvoices } from '@/admin/books/eInvoice'
import type { Payment } from '@/admin/books/payment'
import { isSettingOn } from '@/admin/settings/entries'
import { formatDate } from '@/common/format/dates'
import { formatMoney } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet } from '@/common/society/records'
import type { Field, FieldsOf } from '@/common/ui/inputs/fields'
import type { CommonPaymentController as Entry } from '../CommonPaymentController'
import { isChequeOrDD, isCustomMandatoryMode, isNote, needsNumber, type PaymentEntry } from '../paymentEntry'

type EntryFields = FieldsOf<PaymentEntry>

export const toNumberedChoices = (rows: readonly { id: number; name: string }[]) =>
  rows.map(({ id, name }) => ({ value: Number(id), label: name }))

const byDate = (payments: Payment[]) =>
  payments.map(({ id, o_number, remarks, transaction_date_time: date, amount }) => ({
    value: id,
    label: [formatDate(date), formatMoney(amount), o_number || remarks].filter(Boolean).join(' · '),
  }))

const figure = (label: string, shown = true): Field<PaymentEntry> => ({ type: 'amount', label, isVisible: () => shown })

/** A field that is hidden while it has no choices. */
function pick(type: Field['type'], label: string, choices: { value: number; label: string }[]): Field<PaymentEntry> {
  return { type, label, choices, isVisible: () => choices.length }
}

export const createPlanField = ({ userPlans, plans, split }: Entry): Field<PaymentEntry> => ({
  type: 'choice',
  label: LANG.BILL_PLAN,
  choices: toNumberedChoices(plans),
  required: globalCons.multipleBillType,
  hint: userPlans.hasNoPlans ? LANG.UNIT_HAS_NO_PLAN : undefined,
  isVisible: () => !split.isOn && (globalCons.multipleBillType || plans.length > 1),
})

function instrumentFields({ hooks, paymentObj: { mode } }: Entry): EntryFields {
  const needsBank = isChequeOrDD(mode) || isCustomMandatoryMode(mode)
  const modes = hooks.paymentModes.map((value) => ({ value, label: value }))
  const hasNumber = mode && mode !== 'CASH' && mode !== 'OTHER'
  return {
    mode: { type: 'choice', label: LANG.PAYMENT_MODE, choices: modes, required: true },
    o_number: { type: 'text', label: LANG.CHEQUE_TAX_NO, required: needsNumber(mode), isVisible: () => hasNumber },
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

function againstFields({ account, kind, paymentObj }: Entry): EntryFields {
  if (kind === 'DEBIT') return {}
  const bills = account.getNonProvisionalBills(paymentObj.bill_type).map(toBillChoice)
  return {
    billIds: pick('many', LANG.AGAINST_BILLS, bills),
    debitIds: pick('many', LANG.AGAINST_DEBIT_NOTES, byDate(account.debits.rows)),
  }
}

const ledgerField = ({ choices, kind, paymentObj }: Entry) => ({
  ...pick('choice', LANG.SOCIETY_ACCOUNT_OF_ENTRY, toNumberedChoices(choices.ledgerAccounts(kind))),
  placeholder: (kind === 'PAYMENT' && choices.usualAccount(paymentObj)) || undefined,
})

const depositField = ({ choices, kind }: Entry) =>
  pick('choice', LANG.BANK_DEPOSIT, toNumberedChoices(choices.noteAccounts.of(kind)))

const DATE = { type: 'date', label: LANG.TRANSACTION_DATE, required: true } as const

function paymentFields(entry: Entry): EntryFields {
  const { split, itemWise, account } = entry
  return {
    amount: figure(LANG.AMOUNT, !split.isOn),
    TDS: figure(LANG.TDS, !split.isOn),
    ...instrumentFields(entry),
    transaction_date_time: DATE,
    account_to: ledgerField(entry),
    tax: figure(LANG.TAX, itemWise.isEnabled && !split.isOn),
    ...againstFields(entry),
    cheque_bounce_id: pick('choice', LANG.REPLACES_CHEQUE, byDate(account.returnedCheques.rows)),
  }
}

const tdsFields = (entry: Entry): EntryFields => ({
  TDS: figure(LANG.TDS),
  ...instrumentFields(entry),
  transaction_date_time: DATE,
  noteAccount: { ...depositField(entry), label: LANG.ACCOUNT_HEAD },
  ...againstFields(entry),
})

function noteFields(entry: Entry): EntryFields {
  const { kind, choices, paymentObj } = entry
  const offered = hasEInvoices(paymentObj.bill_type) ? charges.rows.filter(({ active }) => isFlagSet(active)) : []
  const hasReference = isSettingOn(choices.settings.value?.reference_date_number)
  return {
    amount: figure(LANG.AMOUNT),
    noteAccount: { ...depositField(entry), label: LANG.ACCOUNT_HEAD, required: !paymentObj.charge_id },
    charge_id: pick('choice', LANG.CHARGE, toNumberedChoices(offered)),
    cgst: figure(LANG.CGST),
    sgst: figure(LANG.SGST),
    igst: figure(LANG.IGST),
    transaction_date_time: DATE,
    due_date: { type: 'date', label: LANG.DUE_DATE, isVisible: () => kind === 'DEBIT' },
    ref_date: { type: 'date', label: LANG.REFRENCE_DATE, isVisible: () => hasReference },
    account_to: ledgerField(entry),
    ...againstFields(entry),
  }
}

/**
 * In the order in which a cashier reads them off a cheque. What a unit's records add comes late, and so stands behind the
 * date and the account: these must not move as they are pressed.
 */
export function entryFields(entry: Entry): EntryFields {
  const ofKind = isNote(entry.kind) ? noteFields : entry.kind === 'TDS' ? tdsFields : paymentFields
  return {
    bill_type: createPlanField(entry),
    ...ofKind(entry),
    remarks: { type: 'text', label: LANG.REMARKS, wide: true },
  }
}

/** What few payments need. */
export const moreFields = (entry: Entry): EntryFields => ({
  ...(!entry.split.isOn && { noteAccount: depositField(entry) }),
  payment_discount: figure(LANG.DISCOUNT),
  tax: figure(LANG.TAX, !entry.itemWise.isEnabled && !entry.split.isOn),
  R_CGST: figure(LANG.REC_CGST),
  R_SGST: figure(LANG.REC_SGST),
  R_IGST: figure(LANG.REC_IGST),
})

import { banks } from '@/admin/books/bank'
import { billChoice } from '@/admin/books/bill'
import { charges } from '@/admin/books/charge'
import { hasEInvoices } from '@/admin/books/eInvoice'
import type { Payment } from '@/admin/books/payment'
import { isOn } from '@/admin/settings/entries'
import { formatDate } from '@/common/format/dates'
import { money } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { isSet } from '@/common/society/records'
import type { Field, FieldsOf } from '@/common/ui/inputs/fields'
import type { CommonPaymentController as Entry } from '../CommonPaymentController'
import { isChequeOrDD, isCustomMandatoryMode, isNote, needsNumber, type PaymentEntry } from '../paymentEntry'

type EntryFields = FieldsOf<PaymentEntry>

export const byName = (rows: readonly { id: number; name: string }[]) =>
  rows.map(({ id, name }) => ({ value: Number(id), label: name }))

const byDate = (payments: Payment[]) =>
  payments.map(({ id, o_number, remarks, transaction_date_time: date, amount }) => ({
    value: id,
    label: [formatDate(date), money(amount), o_number || remarks].filter(Boolean).join(' · '),
  }))

const figure = (label: string, shown = true): Field<PaymentEntry> => ({ type: 'amount', label, shown: () => shown })

/** A field that is hidden while it has no choices. */
function pick(type: Field['type'], label: string, choices: { value: number; label: string }[]): Field<PaymentEntry> {
  return { type, label, choices, shown: () => choices.length }
}

export const planField = ({ userPlans, plans, split }: Entry): Field<PaymentEntry> => ({
  type: 'choice',
  label: LANG.BILL_PLAN,
  choices: byName(plans),
  needed: globalCons.multipleBillType,
  hint: userPlans.unitHasNone ? LANG.UNIT_HAS_NO_PLAN : undefined,
  shown: () => !split.isOn && (globalCons.multipleBillType || plans.length > 1),
})

function instrumentFields({ hooks, paymentObj: { mode } }: Entry): EntryFields {
  const needsBank = isChequeOrDD(mode) || isCustomMandatoryMode(mode)
  const modes = hooks.paymentModes.map((value) => ({ value, label: value }))
  const hasNumber = mode && mode !== 'CASH' && mode !== 'OTHER'
  return {
    mode: { type: 'choice', label: LANG.PAYMENT_MODE, choices: modes, needed: true },
    o_number: { type: 'text', label: LANG.CHEQUE_TAX_NO, needed: needsNumber(mode), shown: () => hasNumber },
    o_bank: { type: 'search', label: LANG.BANK_NAME, choices: banks.choices, needed: true, shown: () => needsBank },
    o_date: { type: 'date', label: LANG.CHEQUE_DATE, needed: true, shown: () => isChequeOrDD(mode) },
  }
}

function againstFields({ account, kind, paymentObj }: Entry): EntryFields {
  if (kind === 'DEBIT') return {}
  const bills = account.getNonProvisionalBills(paymentObj.bill_type).map(billChoice)
  return {
    billIds: pick('many', LANG.AGAINST_BILLS, bills),
    debitIds: pick('many', LANG.AGAINST_DEBIT_NOTES, byDate(account.debits.rows)),
  }
}

const ledgerField = ({ choices, kind, paymentObj }: Entry) => ({
  ...pick('choice', LANG.SOCIETY_ACCOUNT_OF_ENTRY, byName(choices.ledgerAccounts(kind))),
  placeholder: (kind === 'PAYMENT' && choices.usualAccount(paymentObj)) || undefined,
})

const depositField = ({ choices, kind }: Entry) =>
  pick('choice', LANG.BANK_DEPOSIT, byName(choices.noteAccounts.of(kind)))

const DATE = { type: 'date', label: LANG.TRANSACTION_DATE, needed: true } as const

function paymentFields(entry: Entry): EntryFields {
  const { split, itemWise, account } = entry
  return {
    amount: figure(LANG.AMOUNT, !split.isOn),
    TDS: figure(LANG.TDS, !split.isOn),
    ...instrumentFields(entry),
    transaction_date_time: DATE,
    account_to: ledgerField(entry),
    tax: figure(LANG.TAX, itemWise.isOn && !split.isOn),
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
  const offered = hasEInvoices(paymentObj.bill_type) ? charges.rows.filter(({ active }) => isSet(active)) : []
  const hasReference = isOn(choices.settings.value?.reference_date_number)
  return {
    amount: figure(LANG.AMOUNT),
    noteAccount: { ...depositField(entry), label: LANG.ACCOUNT_HEAD, needed: !paymentObj.charge_id },
    charge_id: pick('choice', LANG.CHARGE, byName(offered)),
    cgst: figure(LANG.CGST),
    sgst: figure(LANG.SGST),
    igst: figure(LANG.IGST),
    transaction_date_time: DATE,
    due_date: { type: 'date', label: LANG.DUE_DATE, shown: () => kind === 'DEBIT' },
    ref_date: { type: 'date', label: LANG.REFRENCE_DATE, shown: () => hasReference },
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
    bill_type: planField(entry),
    ...ofKind(entry),
    remarks: { type: 'text', label: LANG.REMARKS, wide: true },
  }
}

/** What few payments need. */
export const moreFields = (entry: Entry): EntryFields => ({
  ...(!entry.split.isOn && { noteAccount: depositField(entry) }),
  payment_discount: figure(LANG.DISCOUNT),
  tax: figure(LANG.TAX, !entry.itemWise.isOn && !entry.split.isOn),
  R_CGST: figure(LANG.REC_CGST),
  R_SGST: figure(LANG.REC_SGST),
  R_IGST: figure(LANG.REC_IGST),
})

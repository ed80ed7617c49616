import type { Bill, Customer } from '@/admin/books/bill'
import type { Charge } from '@/admin/books/charge'
import type { Payment } from '@/admin/books/payment'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { deepCopy } from '@/common/screen/copy'
import { parseJsonFields } from '@/common/society/jsonFields'
import { totalGst } from './gst'
import type { ChargeRow } from './ItemWiseController'
import { withCharge, type NoteAccount } from './notes/noteAccount'
import { isNote, typeOf, type EntryKind, type PaymentEntry, type Unit } from './paymentEntry'
import type { PlanRows } from './PlanSplitController'

/** The form with all that was looked up for it: what the checks judge and the body is made of. */
export interface Draft {
  kind: EntryKind
  entry: PaymentEntry
  unit?: Unit
  /** The unit's last bill: its id, and the user to whom it was made out. */
  billed?: { user_id?: number; id?: number }
  /** The bills and the debit notes that it is set against. */
  bills: Bill[]
  debits: Payment[]
  customer?: Customer
  account?: NoteAccount
  charge?: Charge
  /** Of an item-wise payment. */
  items?: ChargeRow[]
  /** Of a payment across several plans. */
  split?: PlanRows
  /** The unit's meter, as its provider's portal knows it. */
  meter?: { tp_uid?: string | null; user_token?: string | null }
}

export type PaymentBody = ReturnType<typeof paymentBody>

/** For `addpayment`, and with a split for `addmultiplepayment`. It shares nothing with the form. */
export function paymentBody(draft: Draft) {
  const { kind, entry, unit, billed, items, split } = draft
  const { noteAccount: _account, billIds: _bills, debitIds: _debits, taxFollows: _follows, ...typed } = entry
  return deepCopy({
    ...typed,
    type: typeOf(kind),
    amount: sumAmounts([entry.amount, entry.TDS]),
    parking: entry.parking ? 1 : undefined,
    ref_date: entry.ref_date || undefined,
    due_date: entry.due_date || undefined,
    ...instrumentOf(draft),
    flat_no: unit?.flat_no,
    flatNo: unit?.flat_no,
    user_id: unit?.id,
    userId: billed?.user_id ?? unit?.id,
    lastBill: billed?.id,
    ...draft.meter,
    ...billsOf(draft),
    payments: draft.debits,
    ...accountOf(draft),
    ...(kind !== 'PAYMENT' && taxesOf(entry)),
    charge_data: items && chargeData(items),
    multiple_payment: split ?? null,
    ...(split && { bill_type: null }),
    allow_duplicate: false,
  })
}

function instrumentOf({ kind, entry: { mode, o_date, o_bank, o_number } }: Draft) {
  if (isNote(kind)) return { mode: kind, o_date: undefined, o_bank: undefined, o_number: undefined }
  return {
    mode,
    o_date: o_date || null,
    ...(mode === 'OTHER' ? { o_bank: null, o_number: null } : { o_bank, o_number }),
  }
}

/** A note is made out to the customer of its first bill. Without a bill, a stand-in that has no id carries them. */
function billsOf({ kind, bills: [first, ...others], customer }: Draft) {
  const standIn = customer && { bill_data: { user: customer } }
  const head = isNote(kind) ? (first ? parseJsonFields<Bill>(first, ['bill_data']) : standIn) : first
  const billdata: Partial<Bill>[] = head ? [head, ...others] : []
  return { bill: billdata.map(({ id }) => id ?? null), billdata }
}

function accountOf({ kind, account, charge, split }: Draft) {
  const isCredit = kind === 'CREDIT'
  const chosen = charge ? withCharge({ type: isCredit ? 'CR' : 'DR', ...account }, charge) : account
  return {
    [isCredit ? 'selectedCreditAccount' : 'selectedDebitAccount']: chosen && JSON.stringify(chosen),
    debit_credit_data: split ? undefined : chosen,
    charge_name: charge?.name,
  }
}

const taxesOf = (entry: PaymentEntry) => ({
  tax: totalGst(entry) || undefined,
  tax_data: { igst: parseAmount(entry.igst), cgst: parseAmount(entry.cgst), sgst: parseAmount(entry.sgst) },
})

export const chargeData = (items: ChargeRow[]) =>
  JSON.stringify(
    Object.fromEntries(items.map(({ id, amt, tax }) => [id, { amt: parseAmount(amt), tax: parseAmount(tax) }])),
  )

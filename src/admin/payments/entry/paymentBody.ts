import type { Bill, Customer } from '@/admin/books/bill'
import type { Charge } from '@/admin/books/charge'
import type { Payment } from '@/admin/books/payment'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { deepCopy } from '@/common/screen/deepCopy'
import { parseJsonFields } from '@/common/society/jsonFields'
import { getTotalGst } from './gst'
import type { ChargeRow } from './ItemWiseController'
import { createAccountFromCharge, type NoteAccount } from './notes/noteAccount'
import { isDebitOrCreditNote, getEntryType, type EntryKind, type PaymentEntry, type Unit } from './paymentEntry'
import type { PlanRows } from './PlanSplitController'

/** The form's values and the records that belong to them. The checks and the request body use this. */
export interface Draft {
  kind: EntryKind
  entry: PaymentEntry
  unit?: Unit
  /** The id of the unit's last bill, and the user who was billed. */
  lastBillInfo?: { user_id?: number; id?: number }
  /** The bills and the debit notes that the entry settles. */
  bills: Bill[]
  debits: Payment[]
  customer?: Customer
  account?: NoteAccount
  charge?: Charge
  /** Only for a payment that is divided among single charges. */
  chargeRows?: ChargeRow[]
  /** Only for a payment across several plans. */
  amountsByPlan?: PlanRows
  /** The unit's account on the portal of the meter's provider. */
  meter?: { tp_uid?: string | null; user_token?: string | null }
}

export type PaymentBody = ReturnType<typeof createPaymentBody>

/** The request body for one or several plans. It is a copy, so that later input doesn't change it. */
export function createPaymentBody(draft: Draft) {
  const { kind, entry, unit, lastBillInfo, chargeRows, amountsByPlan } = draft
  const { noteAccount: _account, billIds: _bills, debitIds: _debits, taxFollowsAmount: _follows, ...formFields } = entry
  return deepCopy({
    ...formFields,
    type: getEntryType(kind),
    amount: sumAmounts([entry.amount, entry.TDS]),
    parking: entry.parking ? 1 : undefined,
    ref_date: entry.ref_date || undefined,
    due_date: entry.due_date || undefined,
    ...createModeAndChequeFields(draft),
    flat_no: unit?.flat_no,
    flatNo: unit?.flat_no,
    user_id: unit?.id,
    userId: lastBillInfo?.user_id ?? unit?.id,
    lastBill: lastBillInfo?.id,
    ...draft.meter,
    ...createBillFields(draft),
    payments: draft.debits,
    ...createNoteAccountFields(draft),
    ...(kind !== 'PAYMENT' && createTaxFields(entry)),
    charge_data: chargeRows && createChargeAmountsJson(chargeRows),
    multiple_payment: amountsByPlan ?? null,
    ...(amountsByPlan && { bill_type: null }),
    allow_duplicate: false,
  })
}

function createModeAndChequeFields({ kind, entry: { mode, o_date, o_bank, o_number } }: Draft) {
  if (isDebitOrCreditNote(kind)) return { mode: kind, o_date: undefined, o_bank: undefined, o_number: undefined }
  return {
    mode,
    o_date: o_date || null,
    ...(mode === 'OTHER' ? { o_bank: null, o_number: null } : { o_bank, o_number }),
  }
}

/**
 * The first bill of a debit or credit note contains the customer. If there is no bill, a placeholder contains the
 * customer.
 */
function createBillFields({ kind, bills: [first, ...others], customer }: Draft) {
  const placeholderBill = customer && { bill_data: { user: customer } }
  const firstBill = isDebitOrCreditNote(kind)
    ? first
      ? parseJsonFields<Bill>(first, ['bill_data'])
      : placeholderBill
    : first
  const billdata: Partial<Bill>[] = firstBill ? [firstBill, ...others] : []
  return { bill: billdata.map(({ id }) => id ?? null), billdata }
}

function createNoteAccountFields({ kind, account, charge, amountsByPlan }: Draft) {
  const isCredit = kind === 'CREDIT'
  const noteAccount = charge ? createAccountFromCharge({ type: isCredit ? 'CR' : 'DR', ...account }, charge) : account
  return {
    [isCredit ? 'selectedCreditAccount' : 'selectedDebitAccount']: noteAccount && JSON.stringify(noteAccount),
    debit_credit_data: amountsByPlan ? undefined : noteAccount,
    charge_name: charge?.name,
  }
}

const createTaxFields = (entry: PaymentEntry) => ({
  tax: getTotalGst(entry) || undefined,
  tax_data: { igst: parseAmount(entry.igst), cgst: parseAmount(entry.cgst), sgst: parseAmount(entry.sgst) },
})

export const createChargeAmountsJson = (chargeRows: ChargeRow[]) =>
  JSON.stringify(
    Object.fromEntries(chargeRows.map(({ id, amt, tax }) => [id, { amt: parseAmount(amt), tax: parseAmount(tax) }])),
  )

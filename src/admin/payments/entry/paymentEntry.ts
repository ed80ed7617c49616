import { today } from '@/common/format/dates'
import { parseJsonObject, parseJsonList } from '@/common/format/decoded'
import { globalCons } from '@/common/society/globalCons'
import type { UserEntry } from '@/common/society/records'
import { onGSTChange, type Gst } from './gst'

export type Unit = Pick<UserEntry, 'id' | 'flat_no'>

export type EntryType = 'PAYMENT' | 'DEBIT' | 'CREDIT'

/** A TDS entry is a payment of which only the tax that the payer withheld is known. */
export type EntryKind = EntryType | 'TDS'

export const isNote = (kind: EntryKind) => kind === 'DEBIT' || kind === 'CREDIT'

export const getEntryType = (kind: EntryKind): EntryType => (kind === 'TDS' ? 'PAYMENT' : kind)

/** What is typed and chosen on the form. Who pays is not in here: the body takes that from the chosen unit. */
export interface PaymentEntry extends Gst {
  bill_type?: number
  /** Without `TDS`, the tax that the payer withheld. */
  amount?: number
  TDS?: number
  tax?: number
  /** CGST, SGST and IGST were worked out from the amount, and follow it until somebody types one. */
  taxFollowsAmount?: boolean
  R_CGST?: number
  R_SGST?: number
  R_IGST?: number
  payment_discount?: number
  mode?: string
  /** The date, the bank's id and the number of the cheque or transfer. */
  o_date?: string | null
  o_bank?: number | null
  o_number?: string | null
  transaction_date_time?: string
  ref_date?: string
  due_date?: string
  remarks?: string
  notify?: boolean
  /** It waits for an approval. */
  parking?: boolean
  /** The ledger account that it is paid into. */
  account_to?: number
  /** Of a note on a plan with e-invoices. */
  charge_id?: number
  /** The returned cheque that it replaces. */
  cheque_bounce_id?: number
  fileUrls?: string[]
  /** Set where another screen handed the unit over. */
  type_of_payment?: 'PAYMENT'
  /** These three are ids; the body carries their records. */
  noteAccount?: number
  billIds?: number[]
  debitIds?: number[]
}

/** Browsers go on to the next entry with each D, so whoever types "DD" gets it only where it is the second. */
export const PAYMENT_MODES = [
  'CHEQUE',
  'CASH',
  'ONLINE',
  'RTGS',
  'DEBIT CREDIT CARD',
  'DD',
  'NEFT',
  'UPI',
  'IMPS',
  'OTHER',
] as const

export const isChequeOrDD = (mode?: string) => mode === 'CHEQUE' || mode === 'DD'

export const needsInstrumentNumber = (mode?: string) => isChequeOrDD(mode) || mode === 'UPI' || mode === 'IMPS'

/** The society wants a bank named for this mode too. */
export function isCustomMandatoryMode(mode?: string): boolean {
  const custom = parseJsonObject<{ payment?: { man_modes?: unknown } }>(globalCons.societyConfigurations?.custom)
  return parseJsonList(custom?.payment?.man_modes).includes(mode)
}

export const createEntry = (): PaymentEntry => ({
  transaction_date_time: today(),
  o_date: today(),
  remarks: '',
  notify: true,
})

/** What the next entry starts with while a pile of like payments is entered. */
export function getRetainedFields({
  mode,
  notify,
  transaction_date_time,
  o_bank,
  o_date,
  remarks,
}: PaymentEntry): PaymentEntry {
  return { mode, notify, transaction_date_time, o_bank, o_date, remarks }
}

/** What all kinds of entry have in common. */
export function getCommonFields({
  bill_type,
  amount,
  transaction_date_time,
  remarks,
  notify,
}: PaymentEntry): PaymentEntry {
  return { bill_type, amount, transaction_date_time, remarks, notify }
}

/** Spread over an entry whose unit or plan has changed, to clear what was chosen for the last one. */
export const CLEARED_CHOICES = {
  billIds: undefined,
  debitIds: undefined,
  cheque_bounce_id: undefined,
  charge_id: undefined,
} satisfies PaymentEntry

/** What goes when this mode is chosen. */
export function getFieldsToClear(mode?: string): PaymentEntry {
  if (isChequeOrDD(mode)) return {}
  return { o_bank: null, o_date: null, ...(mode === 'CASH' && { o_number: null }) }
}

/**
 * A cheque once more, after other modes have emptied its fields. A key that is pressed on the closed list of modes passes
 * through them.
 */
export const restoreCheque = (entry: PaymentEntry, lastCheque: PaymentEntry): PaymentEntry => ({
  ...entry,
  o_date: entry.o_date ?? lastCheque.o_date,
  o_bank: entry.o_bank ?? lastCheque.o_bank,
  o_number: entry.o_number ?? lastCheque.o_number,
  parking: entry.mode === lastCheque.mode ? lastCheque.parking : undefined,
})

/** The entry with what follows from the one field that was changed. */
export function updateDependentFields(
  previousEntry: PaymentEntry,
  entry: PaymentEntry,
  getEmptiedFields = getFieldsToClear,
): PaymentEntry {
  if (entry.mode !== previousEntry.mode) return { ...entry, ...getEmptiedFields(entry.mode), parking: undefined }
  if (entry.R_CGST !== previousEntry.R_CGST) return { ...entry, R_SGST: entry.R_CGST }
  const changedTax = (['cgst', 'sgst', 'igst'] as const).find((name) => entry[name] !== previousEntry[name])
  return changedTax ? { ...onGSTChange(entry, changedTax), taxFollowsAmount: undefined } : entry
}

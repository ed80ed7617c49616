// An entry is a voucher that has its own form, such as an expense, other income or a vendor's bill.
import { getYMD } from '@/common/format/calendarDays'
import type { Amount } from '@/common/format/money'
import { parseJsonFields } from '@/common/society/jsonFields'
import { parseNumber } from '@/common/ui/inputs/fields'
import { getDebitsAndCredits, type Transaction } from '../vouchers/voucher'
import type { Taxes } from './taxes'

export interface Party {
  name?: string
  gstin?: string
  address?: string
}

interface EntryData {
  /** Who received the money. For income, who paid it. */
  paid_to?: Party | null
  taxes?: Taxes | null
  service_amount?: Amount
  /** The date on the receipt. */
  txn_date?: string
  payment_mode?: string
  bank_name?: string
  due_date?: string
  pending_amount?: Amount
}

export interface Entry extends Transaction<EntryData> {
  payment_mode?: string | null
}

/**
 * All fields are sent together with the entry's debit and credit lines. Each kind of entry has a form with only some of
 * these fields.
 */
export interface EntryForm extends Omit<EntryData, 'service_amount' | 'pending_amount'> {
  id?: number
  date_time: string
  /** The account that is debited. */
  from?: number
  /** The account that is credited. */
  to?: number
  /** The amount including GST. */
  amount?: number
  service_amount?: number
  reference_no?: string
  remarks?: string
  other_remarks?: string
}

export const parseEntry = (record: object) =>
  parseJsonFields<Entry>(record, ['data', 'documents', 'transaction_accounts_data'])

const toDayOrUndefined = (when?: string) => getYMD(when) || undefined

/**
 * The form also contains fields that are not shown, because saving replaces the whole entry. Fields without a value are
 * left out, because a field with the value `undefined` would mean that the person has emptied it.
 */
export function toEntryForm(entry: Entry): EntryForm {
  const { paid_to, taxes, service_amount, txn_date, payment_mode, bank_name, due_date } = entry.data ?? {}
  const { debits, credits } = getDebitsAndCredits(entry)
  const form: EntryForm = {
    ...{ id: entry.id, paid_to, taxes, bank_name },
    date_time: toDayOrUndefined(entry.date_time) ?? '',
    txn_date: toDayOrUndefined(txn_date),
    due_date: toDayOrUndefined(due_date),
    from: debits[0]?.id,
    to: credits[0]?.id,
    amount: parseNumber(entry.amount),
    service_amount: parseNumber(service_amount),
    payment_mode: entry.payment_mode || payment_mode,
    reference_no: entry.reference_no ?? undefined,
    remarks: entry.remarks ?? undefined,
    other_remarks: entry.other_remarks ?? undefined,
  }
  return Object.fromEntries(Object.entries(form).filter(([, value]) => value !== undefined)) as EntryForm
}

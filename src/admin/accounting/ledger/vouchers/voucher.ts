// A voucher is a dated set of debit and credit lines whose totals are equal. Every posting to the ledger is one.
import { accounts } from '@/admin/books/account'
import { parseJsonList } from '@/common/format/decoded'
import { sumAmounts, type Amount } from '@/common/format/money'
import { LedgerService } from '../LedgerService'

/** An account and what goes to it. */
export interface Leg {
  id?: number
  amount: Amount
}

export interface Legs {
  debits: Leg[]
  credits: Leg[]
}

/** The addresses of the attached files by kind: "invoices", "attachments". */
export type Documents = Record<string, string[]>

export interface Voucher extends Legs {
  total_amount: number
  date_time: string
  reference_no?: string
  remarks?: string
  gstin?: string
  documents?: Documents | null
}

/** A voucher as it is listed. */
export interface Transaction<Data = unknown> {
  id: number
  /** The number that people know it by. */
  transaction_id: string | number
  date_time: string
  amount: Amount
  reference_no?: string | null
  remarks?: string | null
  other_remarks?: string | null
  gstin?: string | null
  documents?: Documents | null
  /** What an entry form keeps beside the lines. */
  data?: Data | null
  status?: string | null
  transaction_accounts_data?: Partial<Legs> | null
  created_at?: string
  updated_at?: string
  /** JSON text. */
  created_by?: unknown
}

export interface PostedLeg extends Leg {
  account_id?: number
  account_name?: string
}

export interface VoucherDetail {
  debited?: PostedLeg[] | null
  credited?: PostedLeg[] | null
  ledger_detail: Transaction
}

export const callMultipleEntryTransaction = (voucher: Voucher) =>
  LedgerService.post<Partial<VoucherDetail>>('addmultipleentrytransaction', voucher)

export const getLedgerTransaction = (id: number) =>
  LedgerService.get<VoucherDetail>('getledgertransactions', { ledger_detail_id: id })

export const getTotal = (entries?: readonly { amount: Amount }[] | null) =>
  sumAmounts(parseJsonList(entries).map(({ amount }) => amount))

export const legsOf = ({ transaction_accounts_data: legs }: Transaction): Legs => ({
  debits: parseJsonList(legs?.debits),
  credits: parseJsonList(legs?.credits),
})

export const accountNameOf = (leg: PostedLeg) => leg.account_name ?? accounts.getName(leg.account_id ?? leg.id)

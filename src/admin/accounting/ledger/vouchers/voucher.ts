// A voucher is a dated set of debits and credits with equal totals. Every posting to the ledger is a voucher.
import { accounts } from '@/admin/books/account'
import { parseJsonList } from '@/common/format/parseJson'
import { sumAmounts, type Amount } from '@/common/format/money'
import { LedgerService } from '../LedgerService'

/** An account, and the amount that is debited or credited to it. */
export interface VoucherLine {
  id?: number
  amount: Amount
}

export interface DebitsAndCredits {
  debits: VoucherLine[]
  credits: VoucherLine[]
}

/** The addresses of the attached files by kind: "invoices", "attachments". */
export type Documents = Record<string, string[]>

export interface Voucher extends DebitsAndCredits {
  total_amount: number
  date_time: string
  reference_no?: string
  remarks?: string
  gstin?: string
  documents?: Documents | null
}

/** A voucher in a list. */
export interface Transaction<Data = unknown> {
  id: number
  /** The voucher number that people see. `id` is internal. */
  transaction_id: string | number
  date_time: string
  amount: Amount
  reference_no?: string | null
  remarks?: string | null
  other_remarks?: string | null
  gstin?: string | null
  documents?: Documents | null
  /** Additional fields of some kinds of vouchers, such as `paid_to` of an expense. */
  data?: Data | null
  status?: string | null
  transaction_accounts_data?: Partial<DebitsAndCredits> | null
  created_at?: string
  updated_at?: string
  /** The person who created the voucher, as JSON text. */
  created_by?: unknown
}

export interface PostedLine extends VoucherLine {
  account_id?: number
  account_name?: string
}

export interface VoucherDetail {
  debited?: PostedLine[] | null
  credited?: PostedLine[] | null
  ledger_detail: Transaction
}

export const callMultipleEntryTransaction = (voucher: Voucher) =>
  LedgerService.post<Partial<VoucherDetail>>('addmultipleentrytransaction', voucher)

export const getLedgerTransaction = (id: number) =>
  LedgerService.get<VoucherDetail>('getledgertransactions', { ledger_detail_id: id })

export const getTotal = (entries?: readonly { amount: Amount }[] | null) =>
  sumAmounts(parseJsonList(entries).map(({ amount }) => amount))

export const getDebitsAndCredits = ({ transaction_accounts_data: lines }: Transaction): DebitsAndCredits => ({
  debits: parseJsonList(lines?.debits),
  credits: parseJsonList(lines?.credits),
})

export const getLineAccountName = (line: PostedLine) =>
  line.account_name ?? accounts.getName(line.account_id ?? line.id)

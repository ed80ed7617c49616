import type { Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { quietly } from '@/common/http/quietly'
import { rowsOf } from '@/common/http/reply'
import { withDecoded } from '@/common/society/jsonFields'
import { lookUp } from '@/common/society/lookUp'
import type { Flag } from '@/common/society/records'

export type AccountCategory =
  'INCOME_RESIDENT' | 'INCOME_NON_RESIDENT' | 'EXPENSE' | 'LIABILITIES' | 'ASSETS_CASH_AND_BANK' | 'ASSETS_OTHER'

/** A head of the ledger, under which accounts are filed. */
export interface AccountGroup {
  id: number
  name: string
  gl_code?: string | null
  category: AccountCategory
  /** Account ids. Sent as JSON text. */
  associated_accounts?: number[] | null
}

export interface Account {
  id: number
  name: string
  /** The general ledger code. */
  code?: string | null
  category: AccountCategory
  group_id: number
  /** "TAX" for the accounts that take GST. */
  type?: string | null
  /** Set while the account is active. */
  status: Flag
  data?: { OPENING?: { date_time: string; amount: Amount; type: string }; [other: string]: unknown } | null
}

const readAccount = (sent: object) => withDecoded<Account>(sent, ['data'])

export const accounts = lookUp('accounts', () => DataService.getPMTRequest(DataService.own('getaccounts?get_all=')), {
  read: readAccount,
})

/** Of the loaded accounts. */
export const accountsIn = (...categories: AccountCategory[]) =>
  accounts.rows.filter(({ category }) => categories.includes(category))

/** For a view that can do without it: a failure is not told. */
export async function accountById(id: number): Promise<Account | undefined> {
  return rowsOf<Account>(await quietly(DataService.postPMTRequest(DataService.own('getaccounts'), { id }))).rows[0]
}

import type { Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { parseListReply } from '@/common/http/reply'
import { parseJsonFields } from '@/common/society/jsonFields'
import { createLookUp } from '@/common/society/LookUpList'
import type { Flag } from '@/common/society/records'

export type AccountCategory =
  'INCOME_RESIDENT' | 'INCOME_NON_RESIDENT' | 'EXPENSE' | 'LIABILITIES' | 'ASSETS_CASH_AND_BANK' | 'ASSETS_OTHER'

export interface AccountGroup {
  id: number
  name: string
  gl_code?: string | null
  category: AccountCategory
  /** The ids of the accounts in this group. In a request, they are JSON text. */
  associated_accounts?: number[] | null
}

export interface Account {
  id: number
  name: string
  /** The general ledger code. */
  code?: string | null
  category: AccountCategory
  group_id: number
  /** "TAX" for the accounts to which GST is booked. */
  type?: string | null
  /** Set if the account is active. */
  status: Flag
  data?: { OPENING?: { date_time: string; amount: Amount; type: string }; [other: string]: unknown } | null
}

const parseAccount = (sent: object) => parseJsonFields<Account>(sent, ['data'])

export const accounts = createLookUp(
  'accounts',
  () => DataService.getPMTRequest(DataService.societyPath('getaccounts?get_all=')),
  {
    parseRow: parseAccount,
  },
)

/** Call `accounts.load()` first, because this searches only the loaded accounts. */
export const getAccountsByCategory = (...categories: AccountCategory[]) =>
  accounts.rows.filter(({ category }) => categories.includes(category))

/** Returns undefined without a message if the request fails. So use this only where the account isn't essential. */
export async function accountById(id: number): Promise<Account | undefined> {
  return parseListReply<Account>(
    await ignoreFailure(DataService.postPMTRequest(DataService.societyPath('getaccounts'), { id })),
  ).rows[0]
}

// The bridge is a program on the person's own computer. It adds entries to the accounting package that is running
// there, and shows the result in its own window.
import { accounts } from '@/admin/books/account'
import { getYMD } from '@/common/format/calendarDays'
import { toAbsoluteUrl, withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { getPageSessionQuery } from '@/common/http/sessionQuery'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { popupMsg } from '@/common/ui/messages'
import { openPopupWindow } from '@/common/ui/windows'
import { getGroupName } from '../chartOfAccounts'
import type { Period } from '../period'
import { getDebitsAndCredits, type Transaction } from './voucher'

export const hasBridge = () => Boolean(settings.TALLY_BRIDGE_URL)

const getCompanyName = () => settings.TALLY_COMPANY || 'Trevalin'

const getBridgeUrl = () => `${settings.TALLY_BRIDGE_URL.replace(/\/$/, '')}/tally`

/**
 * The bridge program, which adds entries to the accounting package, accepts only one debit and one credit. It would
 * book the whole amount of a longer entry to the first two accounts, so longer entries are refused here.
 */
export function exportToTally(entry: Transaction): void {
  const { credits, debits } = getDebitsAndCredits(entry)
  if (credits.length > 1 || debits.length > 1) return popupMsg({ warning: LANG.BRIDGE_TAKES_TWO_LINES })
  const [creditAccount, debitAccount] = [accounts.findById(credits[0]?.id), accounts.findById(debits[0]?.id)]
  if (!creditAccount || !debitAccount || !getGroupName(creditAccount) || !getGroupName(debitAccount)) {
    return popupMsg({ warning: LANG.ACCOUNT_OR_GROUP_UNKNOWN })
  }
  const query = {
    transactionDate: getYMD(entry.date_time),
    narration: entry.remarks ?? '',
    reference: entry.transaction_id,
    voucherNumber: settings.TALLY_VOUCHER_NUMBER || '110',
    crAccount: creditAccount.name,
    crGroup: getGroupName(creditAccount),
    drAccount: debitAccount.name,
    drGroup: getGroupName(debitAccount),
    amount: entry.amount,
  }
  openPopupWindow(withQuery(getBridgeUrl(), query))
}

/**
 * A program on the person's computer loads the entries from `url`, so `url` contains the session. Each "&" in `url` is
 * sent as "AA", and the program changes it back.
 */
export function exportToTallyBulk({ from, to }: Period): void {
  const entriesUrl = toAbsoluteUrl(settings.PMT_SERVER_URL + DataService.societyPath('gettransactionsfordates'))
  const nestedUrl = withQuery(entriesUrl, { from_date: from, to_date: to, ...getPageSessionQuery() }).replaceAll(
    '&',
    'AA',
  )
  openPopupWindow(`${withQuery(getBridgeUrl(), { company: getCompanyName() })}&url=${encodeURI(nestedUrl)}`)
}

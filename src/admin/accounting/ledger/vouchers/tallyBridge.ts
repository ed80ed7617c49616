// The bridge is a program on the person's own machine. It posts entries into the running accounting package, and shows
// in its own window how that went.
import { accounts } from '@/admin/books/account'
import { getYMD } from '@/common/format/calendarDays'
import { toAbsoluteUrl, withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { getOwnSessionQuery } from '@/common/http/sessionQuery'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { popupMsg } from '@/common/ui/messages'
import { openPopupWindow } from '@/common/ui/windows'
import { groupNameOf } from '../chart'
import type { Period } from '../period'
import { legsOf, type Transaction } from './voucher'

export const hasBridge = () => Boolean(settings.TALLY_BRIDGE_URL)

const company = () => settings.TALLY_COMPANY || 'Trevalin'

const bridgeAddress = () => `${settings.TALLY_BRIDGE_URL.replace(/\/$/, '')}/tally`

/** The bridge takes one debit and one credit. Of a longer entry, it would book the whole amount to the first two. */
export function exportToTally(entry: Transaction): void {
  const { credits, debits } = legsOf(entry)
  if (credits.length > 1 || debits.length > 1) return popupMsg({ warning: LANG.BRIDGE_TAKES_TWO_LINES })
  const [credited, debited] = [accounts.findById(credits[0]?.id), accounts.findById(debits[0]?.id)]
  if (!credited || !debited || !groupNameOf(credited) || !groupNameOf(debited)) {
    return popupMsg({ warning: LANG.ACCOUNT_OR_GROUP_UNKNOWN })
  }
  const query = {
    transactionDate: getYMD(entry.date_time),
    narration: entry.remarks ?? '',
    reference: entry.transaction_id,
    voucherNumber: settings.TALLY_VOUCHER_NUMBER || '110',
    crAccount: credited.name,
    crGroup: groupNameOf(credited),
    drAccount: debited.name,
    drGroup: groupNameOf(debited),
    amount: entry.amount,
  }
  openPopupWindow(withQuery(bridgeAddress(), query))
}

/** The bridge reads the entries itself, so it is given the session. It turns each "AA" of `url` back into "&". */
export function exportToTallyBulk({ from, to }: Period): void {
  const entries = toAbsoluteUrl(settings.PMT_SERVER_URL + DataService.societyPath('gettransactionsfordates'))
  const nested = withQuery(entries, { from_date: from, to_date: to, ...getOwnSessionQuery() }).replaceAll('&', 'AA')
  openPopupWindow(`${withQuery(bridgeAddress(), { company: company() })}&url=${encodeURI(nested)}`)
}

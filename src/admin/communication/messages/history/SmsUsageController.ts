import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'

/** A day's use has the first two fields, a recharge the others. */
export interface UsageRow {
  date?: string
  count?: number | string
  created_at?: string
  recharge_count?: number | string
}

export type Usage = 'getusedsms' | 'getsmsrechargehistory'

/** The SMS that were used, or bought, over a period. */
export class SmsUsageController extends Controller {
  SmsObject = { from: '', to: '' }
  readonly list = this.addController(
    new LoadedList<UsageRow, { kind: Usage; from: string; to: string }>(({ kind, from, to }) =>
      DataService.getMSGRequest(encodedPath`v1/${kind}/${getSignedInUser().societyId}/${from}/${to}`),
    ),
  )

  getUsedSMSHistory(): Promise<void> {
    return this.load('getusedsms')
  }

  getSMSRechargeHistory(): Promise<void> {
    return this.load('getsmsrechargehistory')
  }

  private async load(kind: Usage): Promise<void> {
    const { from, to } = this.SmsObject
    const hasPeriod = validateForm([
      [!from, LANG.PLEASE_SELECT_FROM_DATE, 'from'],
      [!to, LANG.PLEASE_SELECT_TO_DATE, 'to'],
    ])
    if (hasPeriod) await this.list.load({ kind, from, to })
  }
}

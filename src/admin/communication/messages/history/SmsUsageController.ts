import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'

/** A row about a day's usage has `date` and `count`. A row about a purchase has the other two fields. */
export interface UsageRow {
  date?: string
  count?: number | string
  created_at?: string
  recharge_count?: number | string
}

export type UsageKind = 'getusedsms' | 'getsmsrechargehistory'

export class SmsUsageController extends Controller {
  SmsObject = { from: '', to: '' }
  readonly usageList = this.addController(
    new LoadedList<UsageRow, { kind: UsageKind; from: string; to: string }>(({ kind, from, to }) =>
      DataService.getMSGRequest(encodedPath`v1/${kind}/${getSignedInUser().societyId}/${from}/${to}`),
    ),
  )

  getUsedSMSHistory(): Promise<void> {
    return this.loadUsage('getusedsms')
  }

  getSMSRechargeHistory(): Promise<void> {
    return this.loadUsage('getsmsrechargehistory')
  }

  private async loadUsage(kind: UsageKind): Promise<void> {
    const { from, to } = this.SmsObject
    const isValid = validateForm([
      [!from, LANG.PLEASE_SELECT_FROM_DATE, 'from'],
      [!to, LANG.PLEASE_SELECT_TO_DATE, 'to'],
    ])
    if (isValid) await this.usageList.load({ kind, from, to })
  }
}

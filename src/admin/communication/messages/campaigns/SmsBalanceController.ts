import { parseJsonObject } from '@/common/format/decoded'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'

type Configuration = ApiReply<{ max_conf?: unknown; sms_count?: number | string } | null>

/** `diffTotal` is what is left, and is missing where there is no quota. */
export interface SmsBalance {
  sms_count: number
  diffTotal?: number
}

export const getSmsConfiguration = () =>
  DataService.getMSGRequest<Configuration>(encodedPath`v1/getcustomerconfiguration/${getSignedInUser().societyId}`)

/** Undefined for a society that has no configuration. */
export function parseSmsBalance({ data }: Configuration): SmsBalance | undefined {
  if (!data) return undefined
  const quota = parseInt(String(parseJsonObject<{ SMS?: unknown }>(data.max_conf)?.SMS))
  const sms_count = parseInt(String(data.sms_count)) || 0
  return { sms_count, diffTotal: quota ? quota - sms_count : undefined }
}

/** How much of its SMS quota the society has used. */
export class SmsBalanceController extends Controller {
  notifyDetails?: SmsBalance

  /** It only warns: the service decides whether a campaign leaves. */
  get isUsedUp(): boolean {
    return (this.notifyDetails?.diffTotal ?? Infinity) <= 0
  }

  override reloadShownData(): void {
    if (this.notifyDetails) void this.getSMSLimits()
  }

  async getSMSLimits(): Promise<void> {
    const reply = await this.acceptedReply('limits', getSmsConfiguration(), { isAccepted: isSuccess })
    const balance = reply && parseSmsBalance(reply)
    if (balance) this.notifyDetails = balance
  }
}

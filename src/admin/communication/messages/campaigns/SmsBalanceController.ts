import { parseJsonObject } from '@/common/format/parseJson'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'

type SmsConfigurationReply = ApiReply<{ max_conf?: unknown; sms_count?: number | string } | null>

/** `diffTotal` is the number of SMS that are left. It is undefined if the society has no quota. */
export interface SmsBalance {
  sms_count: number
  diffTotal?: number
}

export const loadSmsConfiguration = () =>
  DataService.getMSGRequest<SmsConfigurationReply>(
    encodedPath`v1/getcustomerconfiguration/${getSignedInUser().societyId}`,
  )

export function parseSmsBalance({ data }: SmsConfigurationReply): SmsBalance | undefined {
  if (!data) return undefined
  const quota = parseInt(String(parseJsonObject<{ SMS?: unknown }>(data.max_conf)?.SMS))
  const sms_count = parseInt(String(data.sms_count)) || 0
  return { sms_count, diffTotal: quota ? quota - sms_count : undefined }
}

export class SmsBalanceController extends Controller {
  notifyDetails?: SmsBalance

  /** Whether to warn that no SMS are left. The person can still send SMS, which the service accepts or refuses. */
  get isUsedUp(): boolean {
    return (this.notifyDetails?.diffTotal ?? Infinity) <= 0
  }

  override reloadShownData(): void {
    if (this.notifyDetails) void this.getSMSLimits()
  }

  async getSMSLimits(): Promise<void> {
    const reply = await this.getAcceptedReply('limits', loadSmsConfiguration(), { isAccepted: isSuccess })
    const balance = reply && parseSmsBalance(reply)
    if (balance) this.notifyDetails = balance
  }
}

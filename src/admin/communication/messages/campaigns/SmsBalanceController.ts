import { decoded } from '@/common/format/decoded'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { signedInUser } from '@/common/session/session'

type Configuration = ApiReply<{ max_conf?: unknown; sms_count?: number | string } | null>

/** How much of its SMS quota the society has used. */
export class SmsBalanceController extends Controller {
  /** `diffTotal` is what is left, and is missing where there is no quota. */
  notifyDetails?: { sms_count: number; diffTotal?: number }

  /** It only warns: the service decides whether a campaign leaves. */
  get isUsedUp(): boolean {
    return (this.notifyDetails?.diffTotal ?? Infinity) <= 0
  }

  async getSMSLimits(): Promise<void> {
    const request = DataService.getMSGRequest<Configuration>(
      at`v1/getcustomerconfiguration/${signedInUser().societyId}`,
    )
    const reply = await this.read('limits', request, { accepted: isSuccess })
    if (!reply?.data) return
    const quota = parseInt(String(decoded<{ SMS?: unknown }>(reply.data.max_conf)?.SMS))
    const sms_count = parseInt(String(reply.data.sms_count)) || 0
    this.notifyDetails = { sms_count, diffTotal: quota ? quota - sms_count : undefined }
  }
}

import { isSameId } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { getUsablePlans } from '../books/usablePlans'

/** The bill plans that the signed-in user may use, or only those of one unit. */
export class UnitPlans extends Controller {
  failure?: string
  private unitNumber?: string
  private planIds: unknown[] = []

  get plans() {
    const all = getUsablePlans()
    return this.unitNumber ? all.filter((plan) => this.planIds.some((id) => isSameId(id, plan.id))) : all
  }

  /** True if the unit has no plan at all, but false if it has only plans that this user may not use. */
  get hasNoPlans(): boolean {
    return Boolean(this.unitNumber) && !this.loading && !this.failure && !this.planIds.length
  }

  /** Returns false if another unit was selected meanwhile. */
  async load(unit?: string): Promise<boolean> {
    this.cancelReadsAndTimers('plans')
    this.unitNumber = unit
    this.planIds = []
    this.failure = undefined
    if (!unit) return true

    const path = encodedPath`${getSignedInUser().societyId}/billtypeidsbyunit?unit_no=${unit}`
    const outcome = await this.getReplyOrFailureReason('plans', DataService.getRequest(path), containsList)
    if (!outcome) return false
    if ('reply' in outcome) this.planIds = parseListReply(outcome.reply).rows
    else this.failure = outcome.reason
    return true
  }
}

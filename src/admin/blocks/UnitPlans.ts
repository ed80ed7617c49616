import { isSameId } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { getUsablePlans } from '../books/usablePlans'

/** The bill plans that the signed-in user may use: all of them, or those of one unit. */
export class UnitPlans extends Controller {
  /** Why the unit's plans are not known. */
  failure?: string
  private unit?: string
  private ids: unknown[] = []

  get plans() {
    const all = getUsablePlans()
    return this.unit ? all.filter((plan) => this.ids.some((id) => isSameId(id, plan.id))) : all
  }

  /** The unit has no plan at all, not even one that this user may not use. */
  get hasNoPlans(): boolean {
    return Boolean(this.unit) && !this.loading && !this.failure && !this.ids.length
  }

  /** False: another unit was chosen since. */
  async load(unit?: string): Promise<boolean> {
    this.cancelPending('plans')
    this.unit = unit
    this.ids = []
    this.failure = undefined
    if (!unit) return true

    const path = encodedPath`${getSignedInUser().societyId}/billtypeidsbyunit?unit_no=${unit}`
    const outcome = await this.replyOrReason('plans', DataService.getRequest(path), containsList)
    if (!outcome) return false
    if ('reply' in outcome) this.ids = parseListReply(outcome.reply).rows
    else this.failure = outcome.reason
    return true
  }
}

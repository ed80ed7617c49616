import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { signedInUser } from '@/common/session/session'
import type { Plan } from '@/common/society/plan'

/** Most calls about plans begin with the society's id. */
export const planPath = (path: string) => at`${signedInUser().societyId}/` + path

/** How every write about plans tells that it got no reply. */
export const PLAN_REPORT = { unanswered: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN }

export type PlanDetails = Partial<Pick<Plan, 'id' | 'name' | 'display_order' | 'bt_type'>>

/** Adds a plan, or changes the one with this id. The codes replace all its charges. */
export function savePlan({ id, name, display_order, bt_type }: PlanDetails, chargeCodes: readonly string[]) {
  const body = { id, name, chargeIds: chargeCodes, display_order: display_order || 0, bt_type }
  return DataService.postRequest<ApiReply<Plan>>(planPath(id ? 'updateBillType' : 'addBillType'), body)
}

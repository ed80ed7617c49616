import { isSameId } from '@/common/format/lookupMaps'
import { globalCons } from '@/common/society/globalCons'
import type { PlanChoice } from '@/common/society/plan'
import { toIdChoices } from '@/common/ui/inputs/selection'

/**
 * The plans that the signed-in user may use. An administrator may use only the assigned plans. All other users may use
 * all plans.
 */
export const getUsablePlans = () => globalCons.bill_types ?? globalCons.bill_type ?? []

export const getPlanChoices = () => toIdChoices(getUsablePlans())

/** Searches all plans of the society, not only those that the user may use. */
export const findPlan = (id: PlanChoice | undefined) =>
  [...getUsablePlans(), ...(globalCons.bill_type ?? [])].find((plan) => isSameId(plan.id, id))

export const getPlanName = (id: PlanChoice | undefined) => globalCons.billTypeById?.[id ?? ''] ?? ''

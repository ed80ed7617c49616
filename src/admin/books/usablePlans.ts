import { isSameId } from '@/common/format/lookupMaps'
import { globalCons } from '@/common/society/globalCons'
import type { PlanChoice } from '@/common/society/plan'
import { choicesById } from '@/common/ui/inputs/selection'

/** An administrator's own plans; for anybody else, the society's. */
export const usablePlans = () => globalCons.bill_types ?? globalCons.bill_type ?? []

export const planChoices = () => choicesById(usablePlans())

/** Among all the society's plans. */
export const findPlan = (id: PlanChoice | undefined) =>
  [...usablePlans(), ...(globalCons.bill_type ?? [])].find((plan) => isSameId(plan.id, id))

/** Empty for no plan, and for one that is unknown. */
export const planNameOf = (id: PlanChoice | undefined) => globalCons.billTypeById?.[id ?? ''] ?? ''

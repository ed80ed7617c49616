import { isSameId } from '@/common/format/lookupMaps'
import { globalCons } from '@/common/society/globalCons'
import type { PlanChoice } from '@/common/society/plan'
import { toIdChoices } from '@/common/ui/inputs/selection'

/** An administrator's own plans; for anybody else, the society's. */
export const getUsablePlans = () => globalCons.bill_types ?? globalCons.bill_type ?? []

export const getPlanChoices = () => toIdChoices(getUsablePlans())

/** Among all the society's plans. */
export const findPlan = (id: PlanChoice | undefined) =>
  [...getUsablePlans(), ...(globalCons.bill_type ?? [])].find((plan) => isSameId(plan.id, id))

/** Empty for no plan, and for one that is unknown. */
export const getPlanName = (id: PlanChoice | undefined) => globalCons.billTypeById?.[id ?? ''] ?? ''

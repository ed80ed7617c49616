import type { Plan } from '@/common/society/plan'

const getDisplayOrder = ({ display_order }: Plan) => Number(display_order ?? Number.MAX_SAFE_INTEGER)

/**
 * Returns the plan with the lowest `display_order`. If several plans have it, returns the first of them in the list.
 */
export function getDefaultPlanId(plans: readonly Plan[]): number | undefined {
  const [first] = plans.toSorted((one, other) => getDisplayOrder(one) - getDisplayOrder(other))
  return first && Number(first.id)
}

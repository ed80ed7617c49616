import type { Plan } from '@/common/society/plan'

const getDisplayOrder = ({ display_order }: Plan) => Number(display_order ?? Number.MAX_SAFE_INTEGER)

/** The id of the plan that is displayed first. If several have the same position, the first one in the list. */
export function getDefaultPlanId(plans: readonly Plan[]): number | undefined {
  const [first] = plans.toSorted((one, other) => getDisplayOrder(one) - getDisplayOrder(other))
  return first && Number(first.id)
}

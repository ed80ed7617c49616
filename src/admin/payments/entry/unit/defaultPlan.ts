import type { Plan } from '@/common/society/plan'

const getDisplayOrder = ({ display_order }: Plan) => Number(display_order ?? Number.MAX_SAFE_INTEGER)

export function getDefaultPlanId(plans: readonly Plan[]): number | undefined {
  const [first] = plans.toSorted((one, other) => getDisplayOrder(one) - getDisplayOrder(other))
  return first && Number(first.id)
}

import type { Plan } from '@/common/society/plan'

const placeOf = ({ display_order }: Plan) => Number(display_order ?? Number.MAX_SAFE_INTEGER)

/** The id of the plan that is displayed first. Among equals, the earlier one in the list. */
export function defaultPlanOf(plans: readonly Plan[]): number | undefined {
  const [first] = plans.toSorted((one, other) => placeOf(one) - placeOf(other))
  return first && Number(first.id)
}

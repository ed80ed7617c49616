import { LANG } from '../language/texts'
import { globalCons } from './globalCons'
import { isFlagSet } from './records'

/** Who lives in a user's unit: the tenant where it is let. The id itself for an unknown user. */
export function occupantName(id: number | string): string {
  const user = globalCons.allUsersById?.[id]
  if (!user) return String(id)
  return isFlagSet(user.tenant) ? (user.alt_name ?? '') : user.name
}

export const resolveEmployee = (id: number | string) => globalCons.allUsersById?.[id]?.name ?? LANG.NOT_AVAILABLE_SHORT

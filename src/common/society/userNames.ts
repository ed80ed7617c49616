import { LANG } from '../language/texts'
import { globalCons } from './globalCons'
import { isFlagSet } from './records'

/** The name of the tenant if the unit has one, or else of the user. For an unknown user, the id. */
export function occupantName(id: number | string): string {
  const user = globalCons.allUsersById?.[id]
  if (!user) return String(id)
  return isFlagSet(user.tenant) ? (user.alt_name ?? '') : user.name
}

export const resolveEmployee = (id: number | string) => globalCons.allUsersById?.[id]?.name ?? LANG.NOT_AVAILABLE_SHORT

import { globalCons, getNames } from '@/common/society/globalCons'
import type { UserEntry } from '@/common/society/records'
import { belongsTo, getChosenUnits } from '@/common/ui/inputs/unitChoice'

/** Whom something is addressed to. Towers and the cluster go by name, users and groups by id. */
export interface Recipients {
  cluster?: string
  towers: string[]
  users: number[]
  groups: number[]
}

export const nobody = (): Recipients => ({ cluster: undefined, towers: [], users: [], groups: [] })

/** A unit's number begins with its tower's name. "B2-7" begins with "B" too, but lies in tower "B2" if there is one. */
function unitsOfTower(tower: string): UserEntry[] {
  const longer = Object.values(getNames('tower')).filter((name) => name !== tower && belongsTo(name, tower))
  return getChosenUnits({ tower }).filter(({ flat_no }) => !longer.some((name) => belongsTo(String(flat_no), name)))
}

/** The units of the cluster, of each tower, and those chosen singly. One that is chosen in two ways comes twice. */
export function chosenUnits({ cluster, towers, users }: Recipients): UserEntry[] {
  const byId = new Map(globalCons.users?.map((user) => [Number(user.id), user]))
  return [
    ...(cluster ? getChosenUnits({ cluster }) : []),
    ...towers.flatMap(unitsOfTower),
    ...users.flatMap((id) => byId.get(Number(id)) ?? []),
  ]
}

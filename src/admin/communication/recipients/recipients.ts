import { globalCons, getNameTable } from '@/common/society/globalCons'
import type { UserEntry } from '@/common/society/records'
import { belongsTo, getUsersOfChosenUnits } from '@/common/ui/inputs/unitChoice'

/** The recipients of a notice or a campaign. Towers and the cluster are given by name, users and groups by id. */
export interface Recipients {
  cluster?: string
  towers: string[]
  users: number[]
  groups: number[]
}

export const createEmptySelection = (): Recipients => ({ cluster: undefined, towers: [], users: [], groups: [] })

/** A unit's number begins with its tower's name. If the towers "B" and "B2" exist, "B2-7" belongs only to "B2". */
function getTowerUnits(tower: string): UserEntry[] {
  const longerTowerNames = Object.values(getNameTable('tower')).filter(
    (name) => name !== tower && belongsTo(name, tower),
  )
  return getUsersOfChosenUnits({ tower }).filter(
    ({ flat_no }) => !longerTowerNames.some((name) => belongsTo(String(flat_no), name)),
  )
}

/** The units of the cluster and the towers, and the units that were chosen one by one. A unit can occur twice. */
export function getSelectedUnits({ cluster, towers, users }: Recipients): UserEntry[] {
  const usersById = new Map(globalCons.users?.map((user) => [Number(user.id), user]))
  return [
    ...(cluster ? getUsersOfChosenUnits({ cluster }) : []),
    ...towers.flatMap(getTowerUnits),
    ...users.flatMap((id) => usersById.get(Number(id)) ?? []),
  ]
}

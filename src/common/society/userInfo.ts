import { addNames, globalCons, getNames } from './globalCons'
import { isFlagSet, getUnitLabel, type UserEntry } from './records'

const hasUnit = (user: UserEntry) => Boolean(user.flat_no)
const isVacant = (user: UserEntry) => !isFlagSet(user.tenant) && isFlagSet(user.is_vacant)

/** Rebuilds the user look-ups, and answers the list with each unit's occupancy marked in its user's name. */
export function userInfo(list: readonly UserEntry[]): UserEntry[] {
  const marked = list.map((user) => (hasUnit(user) ? withOccupancy(user) : user))
  const users = marked.filter(hasUnit)
  Object.assign(globalCons, {
    users,
    count: { resident: users.length },
    tenantCount: users.filter((user) => isFlagSet(user.tenant)).length,
    vacantCount: users.filter(isVacant).length,
    allUsersById: Object.fromEntries(marked.map((user) => [user.id, user])),
    flatno: marked.map(({ flat_no, id }) => ({ flat_no, id })),
    nametoid: Object.fromEntries(Object.entries(getNames('block')).map(([id, name]) => [name, id])),
  })

  addTable('username', marked, 'id', 'name')
  addTable('flat', list, 'id', 'flat_no')
  addTable('handoverdate', list, 'flat_no', 'handover_date')
  addTable('flatToDisplayUnit', list, 'flat_no', 'display_unit_no')
  addTable('unitname', list, 'flat_no', 'name')
  addTable('name', list, 'phone_no', 'name')
  return marked
}

function withOccupancy(user: UserEntry): UserEntry {
  const isLet = isFlagSet(user.tenant) && user.alt_name
  const occupancy = isLet ? '[Occ: Tenant]' : isVacant(user) && '[Occ: Vacant]'
  const name = [user.name, occupancy].filter(Boolean).join(' ')
  return { ...user, name, displayUnitText: [getUnitLabel(user), name].filter(Boolean).join(' - ') }
}

function addTable(type: string, users: readonly UserEntry[], key: keyof UserEntry, value: keyof UserEntry): void {
  addNames(
    type,
    users.filter((user) => user[key]).map((user) => [user[key], user[value]]),
  )
}

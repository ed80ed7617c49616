import { addNames, globalCons, getNameTable } from './globalCons'
import { isFlagSet, getUnitLabel, type UserEntry } from './records'

const hasUnit = (user: UserEntry) => Boolean(user.flat_no)
const isVacant = (user: UserEntry) => !isFlagSet(user.tenant) && isFlagSet(user.is_vacant)

/** Updates the user tables in `globalCons`. Returns the users, with the occupancy of their unit added to their name. */
export function userInfo(rawUsers: readonly UserEntry[]): UserEntry[] {
  const usersWithOccupancy = rawUsers.map((user) => (hasUnit(user) ? addOccupancyToName(user) : user))
  const users = usersWithOccupancy.filter(hasUnit)
  Object.assign(globalCons, {
    users,
    count: { resident: users.length },
    tenantCount: users.filter((user) => isFlagSet(user.tenant)).length,
    vacantCount: users.filter(isVacant).length,
    allUsersById: Object.fromEntries(usersWithOccupancy.map((user) => [user.id, user])),
    flatno: usersWithOccupancy.map(({ flat_no, id }) => ({ flat_no, id })),
    nametoid: Object.fromEntries(Object.entries(getNameTable('block')).map(([id, name]) => [name, id])),
  })

  addNameTable('username', usersWithOccupancy, 'id', 'name')
  addNameTable('flat', rawUsers, 'id', 'flat_no')
  addNameTable('handoverdate', rawUsers, 'flat_no', 'handover_date')
  addNameTable('flatToDisplayUnit', rawUsers, 'flat_no', 'display_unit_no')
  addNameTable('unitname', rawUsers, 'flat_no', 'name')
  addNameTable('name', rawUsers, 'phone_no', 'name')
  return usersWithOccupancy
}

function addOccupancyToName(user: UserEntry): UserEntry {
  const hasTenant = isFlagSet(user.tenant) && user.alt_name
  const occupancy = hasTenant ? '[Occ: Tenant]' : isVacant(user) && '[Occ: Vacant]'
  const name = [user.name, occupancy].filter(Boolean).join(' ')
  return { ...user, name, displayUnitText: [getUnitLabel(user), name].filter(Boolean).join(' - ') }
}

function addNameTable(
  type: string,
  users: readonly UserEntry[],
  keyField: keyof UserEntry,
  nameField: keyof UserEntry,
): void {
  addNames(
    type,
    users.filter((user) => user[keyField]).map((user) => [user[keyField], user[nameField]]),
  )
}

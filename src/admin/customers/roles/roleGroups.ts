import { DataService } from '@/common/http/DataService'
import { getSignedInUser } from '@/common/session/session'
import { CONS } from '@/common/society/fixedTables'
import { createLookUp } from '@/common/society/LookUpList'

export interface RoleGroup {
  id: number
  _id: string
  /** The group's base role, such as `groundstaff`. */
  name: string
  designation_name?: string | null
  remarks?: string | null
  permissions?: unknown
}

export const getGroupName = (group: RoleGroup) => group.designation_name || group.name

export const roleGroups = createLookUp<RoleGroup>('roles', () => DataService.getRequest('roles'), {
  parseRow: (sent) => ({ ...(sent as RoleGroup), _id: `_${(sent as RoleGroup).id}` }),
  getLabel: getGroupName,
})

/** Partners are managed only by the administrators of the company that operates the service. */
export const canManagePartners = () => String(getSignedInUser().role) === 'dwl_admin'

export const getVisibleGroups = () => roleGroups.rows.filter(({ name }) => name !== 'partner' || canManagePartners())

export const getGroupChoices = (groups = getVisibleGroups()) =>
  groups.map((group) => ({ value: group.id, label: getGroupName(group) }))

export function isStaffGroup(id: unknown): boolean {
  const baseRole = roleGroups.findById(String(id))?.name
  return baseRole === CONS.ROLE_GROUND_STAFF || baseRole === CONS.ROLE_SUPERVISOR
}

import { parseJsonObject, parseJsonList } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { getReplyMessage, type ApiReply } from '@/common/http/reply'
import { CONS } from '@/common/society/fixedTables'
import { getNameTable } from '@/common/society/globalCons'
import { createLookUp } from '@/common/society/LookUpList'
import type { Flag } from '@/common/society/records'
import { toChoices } from '@/common/ui/inputs/selection'
import type { Contact } from '../contactFields'
import { canManagePartners } from '../roleGroups'

export interface NonUnitUser extends Contact {
  id: number
  user_id: number
  name: string
  group_id?: number
  designation_name?: string
  role_name?: string
  activated?: Flag
  staff_id?: number | null
  /** `cluster` contains the names of the clusters and towers where a staff member works. */
  custom?: { cluster?: unknown }
}

export const nonUnitUsers = createLookUp<NonUnitUser>(
  'grouproles',
  () => DataService.getRequest('getSupAdminUsersGroupRole'),
  {
    parseRow(sent) {
      const user = sent as NonUnitUser
      return { ...user, id: user.user_id, custom: parseJsonObject(user.custom) }
    },
  },
)

export const getVisibleUsers = () =>
  nonUnitUsers.rows.filter(({ designation_name, role_name }) => {
    if (designation_name === CONS.DESIGNATION_BACKEND_ADMIN || role_name === CONS.ROLE_MEMBER) return false
    return role_name !== 'partner' || canManagePartners()
  })

export const getAssignedClusters = ({ custom }: NonUnitUser): string[] => parseJsonList(custom?.cluster)

/** The choices include stored clusters that the society no longer has, so that a save keeps them. */
export function clusterTower(storedClusters: readonly string[] = []) {
  const names = new Set([...Object.values({ ...getNameTable('block'), ...getNameTable('tower') }), ...storedClusters])
  return toChoices([...names])
}

export function createUserUpdateBody(user: NonUnitUser, form: Contact) {
  const { role_name, designation_name, user_id, activated, custom, staff_id, ...sentFields } = user
  return { ...sentFields, ...form, email: form.email || null }
}

/** Returns the service's error message, followed by the users who already have the phone number or e-mail address. */
export function formatDuplicateError(reply: ApiReply): string[] {
  const duplicateUsers: Contact[] = reply.status === 'error' ? parseJsonList(reply.data) : []
  const lines = duplicateUsers.map(({ name, phone_no, email }) => [name, phone_no, email].filter(Boolean).join(', '))
  return [getReplyMessage(reply) ?? '', ...lines].filter(Boolean)
}

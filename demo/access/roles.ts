// Role groups, their rights, and the users who have no unit. A user belongs to the role group with the same
// `designation_name`.
import type { Role } from '@/common/session/sessionRecord'
import { DEMO_PASSWORD, RIGHT_KEYS, ROLE_GROUPS, type User } from '../accounts/people'
import { createCrudHandlers } from '../core/crudHandlers'
import { findById } from '../core/records'
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { nextId } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { getUnitDetails } from '../units/register'
import { MODULES, SERVICE_NAMES } from './rights'

interface Group {
  id: number
  name: Role
  designation_name: string
  remarks?: string | null
  permissions?: Record<string, number>
}

const SAMPLE_GROUPS: [keyof typeof ROLE_GROUPS, Role, remarks?: string][] = [
  ['Estate Manager', 'admin', 'Runs the site.'],
  ['Facility Supervisor', 'supervisor', 'Leads the technicians.'],
  ['Technician', 'groundstaff', 'Attends to complaints and work orders.'],
  ['Owner', 'resident'],
  ['Family Member', 'member'],
  ['Accountant', 'admin', 'Bills, payments and the books.'],
  ['Tenant', 'tenant'],
  ['Portfolio Manager', 'master'],
  ['Partner', 'partner'],
  ['Vendor', 'vendor'],
]

const toPermissionMap = (permissions: readonly string[] = []) => Object.fromEntries(permissions.map((key) => [key, 1]))

const roleGroups = perSite(() =>
  SAMPLE_GROUPS.map(([designation_name, name, remarks = null], n): Group => {
    return { id: n + 1, name, designation_name, remarks, permissions: toPermissionMap(ROLE_GROUPS[designation_name]) }
  }),
)

const findGroup = (site: Site, id: unknown) => findById(roleGroups(site), id)
const getGroupUsers = (site: Site, group?: Group) =>
  site.users.filter(({ designation_name }) => designation_name === group?.designation_name)

const createRoleFields = ({ name, designation_name, permissions }: Group) => ({
  role: name,
  designation_name,
  permissions: Object.keys(permissions ?? {}),
})

const roleGroupHandlers = createCrudHandlers(roleGroups, {
  name: 'role group',
  getRefusalReason: (row, others) =>
    others.some((other) => other.designation_name === row.designation_name) && 'This name is in use.',
})

/** Also updates the users of the group, because each user record contains the name and the rights of its group. */
const updateGroup: Handler = (call, site) => {
  const group = findGroup(site, call.body.id)
  const groupUsers = getGroupUsers(site, group)
  const reply = roleGroupHandlers.update(call, site)
  for (const member of groupUsers) Object.assign(member, createRoleFields(group!))
  return reply
}

/** The clusters in which a user works, as JSON text. The keys are user ids. */
const workingClusters = perSite(
  () =>
    new Map([
      [3, '{"cluster":["A","B"]}'],
      [11, '{"cluster":["C"],"shift":"day"}'],
    ]),
)

function toNonUnitUserRow(site: Site, user: User) {
  const { id, name, phone_no, email, role, designation_name } = user
  const group_id = roleGroups(site).find((group) => group.designation_name === designation_name)?.id
  const staffFields = {
    staff_id: ['groundstaff', 'supervisor'].includes(role) ? 700 + id : null,
    custom: workingClusters(site).get(id) ?? null,
  }
  const activated = getUnitDetails(site, user).activated ?? 1
  return { user_id: id, name, phone_no, email, group_id, designation_name, role_name: role, activated, ...staffFields }
}

const addUser: Handler = ({ body, user }, site) => {
  const group = findGroup(site, body.group_id)
  if (!group) return refusal('There is no such role group.')
  const usersWithContact = site.users.filter(
    ({ phone_no, email }) => phone_no === body.phone_no || (email && email === body.email),
  )
  const data = usersWithContact.map(({ name, phone_no, email }) => ({ name, phone_no, email }))
  if (data.length) return { ...refusal('The phone number or e-mail address is in use by:'), data }

  const { name, phone_no, email = '', society_id: societyId = user.societyId } = body
  const newFields = { id: nextId(site.users), name, phone_no, email, societyId, password: DEMO_PASSWORD, token: '' }
  site.users.push({ ...user, ...newFields, image_src: undefined, ...createRoleFields(group) })
  workingClusters(site).set(newFields.id, body.custom)
  return success(undefined, 'The user has been added.')
}

export function updateNonUnitUser(site: Site, { id, name, phone_no, email }: AnyRecord) {
  const user = site.users.find((user) => user.id === id)
  if (!user) return refusal('There is no such user.')
  Object.assign(user, { name, phone_no, email })
  return success(undefined, 'The user has been updated.')
}

/** The ids of the role groups that may manage a plan. The keys are plan ids. */
const planGroupIds = perSite(() => new Map<number, number[]>())

export const roleRoutes: Routes = {
  'GET main/roles': roleGroupHandlers.list('bare'),
  'POST main/addRoleGroup': roleGroupHandlers.add,
  'POST main/updateRoleGroup': updateGroup,
  'DELETE main/deleteRoleGroup/:id/:force': (call, site) => {
    const { length } = getGroupUsers(site, findGroup(site, call.params.id))
    if (!length || call.params.force === '1') return roleGroupHandlers.remove(call, site)
    return { status: 'warning', message: `This role group has ${length} user(s). Delete it all the same?` }
  },

  'GET main/getSocietyModuleRights': () => success(MODULES),
  'GET main/getSocietyServiceRights': () =>
    success(
      Object.fromEntries(RIGHT_KEYS.map((key) => [key, SERVICE_NAMES[key] ? { name: SERVICE_NAMES[key] } : null])),
    ),
  'POST main/updatePermissions': (call, site) => {
    if (!findGroup(site, call.body.id)) return refusal('There is no such role group.')
    updateGroup(call, site)
    return success(toPermissionMap(call.user.permissions), 'The rights have been saved.')
  },

  'GET main/getSupAdminUsersGroupRole': ({ user }, site) => {
    const users = site.users.filter(({ societyId, flat_no }) => societyId === user.societyId && !flat_no)
    return success(users.map((one) => toNonUnitUserRow(site, one)))
  },
  'POST main/addUserAndAssignRole': addUser,
  'POST main/addPartnerAndAssignRole': addUser,
  'POST main/registerAdmin': addUser,
  'GET main/getAllSocieties': (_, { societies }) => societies,
  'POST main/assignRoleGroupToUser': ({ body }, site) => {
    const [user, group] = [site.users.find(({ id }) => id === body.user_id), findGroup(site, body.group_id)]
    if (!user || !group) return refusal('There is no such user or role group.')
    if (user.role !== group.name && !body.force) {
      return { status: 'warning', message: 'This group stands on another role. Move the user all the same?' }
    }
    Object.assign(user, createRoleFields(group))
    return success(undefined, 'The role has been assigned.')
  },
  'PUT main/society/:society/staff': ({ body }, site) => {
    workingClusters(site).set(body.id - 700, JSON.stringify(body.custom))
    return success(undefined, 'The working clusters have been saved.')
  },

  'POST main/:society/billtypeadmin': ({ body }, site) => {
    const plan = site.society.billTypes.find(({ code }) => code === body.code)
    return plan ? success(JSON.stringify(planGroupIds(site).get(plan.id) ?? [1, 6])) : refusal('There is no such plan.')
  },
  'POST main/:society/billtypegroups': ({ body }, site) => {
    planGroupIds(site).set(body.billTypeId, body.groups)
    return { status: 'success', message: '', metadata: 'The permissions have been saved.' }
  },
}

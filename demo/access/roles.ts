// Role groups, their rights, and the users who have no unit. A user's group is the one of their designation.
import type { Role } from '@/common/session/sessionRecord'
import { DEMO_PASSWORD, RIGHT_KEYS, ROLE_GROUPS, type User } from '../accounts/people'
import { createCrudHandlers } from '../core/collection'
import { findById } from '../core/records'
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { nextId } from '../core/sample'
import { perSite } from '../core/share'
import { detailsOf } from '../units/register'
import { MODULES, SERVICES } from './rights'

interface Group {
  id: number
  name: Role
  designation_name: string
  remarks?: string | null
  permissions?: Record<string, number>
}

const SAMPLES: [keyof typeof ROLE_GROUPS, Role, remarks?: string][] = [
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

const asMap = (permissions: readonly string[] = []) => Object.fromEntries(permissions.map((key) => [key, 1]))

const groups = perSite(() =>
  SAMPLES.map(([designation_name, name, remarks = null], n): Group => {
    return { id: n + 1, name, designation_name, remarks, permissions: asMap(ROLE_GROUPS[designation_name]) }
  }),
)

const findGroup = (site: Site, id: unknown) => findById(groups(site), id)
const membersOf = (site: Site, group?: Group) =>
  site.users.filter(({ designation_name }) => designation_name === group?.designation_name)

const placeIn = ({ name, designation_name, permissions }: Group) => ({
  role: name,
  designation_name,
  permissions: Object.keys(permissions ?? {}),
})

const register = createCrudHandlers(groups, {
  name: 'role group',
  getRefusalReason: (row, others) =>
    others.some((other) => other.designation_name === row.designation_name) && 'This name is in use.',
})

/** The members follow their group's name and rights. */
const changeGroup: Handler = (call, site) => {
  const group = findGroup(site, call.body.id)
  const members = membersOf(site, group)
  const reply = register.update(call, site)
  for (const member of members) Object.assign(member, placeIn(group!))
  return reply
}

/** The JSON text of working clusters, by user id. */
const customs = perSite(
  () =>
    new Map([
      [3, '{"cluster":["A","B"]}'],
      [11, '{"cluster":["C"],"shift":"day"}'],
    ]),
)

function nonUnitRow(site: Site, user: User) {
  const { id, name, phone_no, email, role, designation_name } = user
  const group_id = groups(site).find((group) => group.designation_name === designation_name)?.id
  const staff = {
    staff_id: ['groundstaff', 'supervisor'].includes(role) ? 700 + id : null,
    custom: customs(site).get(id) ?? null,
  }
  const activated = detailsOf(site, user).activated ?? 1
  return { user_id: id, name, phone_no, email, group_id, designation_name, role_name: role, activated, ...staff }
}

const addUser: Handler = ({ body, user }, site) => {
  const group = findGroup(site, body.group_id)
  if (!group) return refusal('There is no such role group.')
  const holders = site.users.filter(
    ({ phone_no, email }) => phone_no === body.phone_no || (email && email === body.email),
  )
  const data = holders.map(({ name, phone_no, email }) => ({ name, phone_no, email }))
  if (data.length) return { ...refusal('The phone number or e-mail address is in use by:'), data }

  const { name, phone_no, email = '', society_id: societyId = user.societyId } = body
  const own = { id: nextId(site.users), name, phone_no, email, societyId, password: DEMO_PASSWORD, token: '' }
  site.users.push({ ...user, ...own, image_src: undefined, ...placeIn(group) })
  customs(site).set(own.id, body.custom)
  return success(undefined, 'The user has been added.')
}

export function updateNonUnitUser(site: Site, { id, name, phone_no, email }: AnyRecord) {
  const user = site.users.find((user) => user.id === id)
  if (!user) return refusal('There is no such user.')
  Object.assign(user, { name, phone_no, email })
  return success(undefined, 'The user has been updated.')
}

/** The ids of the groups that may handle a plan, by the plan's id. */
const planGroups = perSite(() => new Map<number, number[]>())

export const roleRoutes: Routes = {
  'GET main/roles': register.list('bare'),
  'POST main/addRoleGroup': register.add,
  'POST main/updateRoleGroup': changeGroup,
  'DELETE main/deleteRoleGroup/:id/:force': (call, site) => {
    const { length } = membersOf(site, findGroup(site, call.params.id))
    if (!length || call.params.force === '1') return register.remove(call, site)
    return { status: 'warning', message: `This role group has ${length} user(s). Delete it all the same?` }
  },

  'GET main/getSocietyModuleRights': () => success(MODULES),
  'GET main/getSocietyServiceRights': () =>
    success(Object.fromEntries(RIGHT_KEYS.map((key) => [key, SERVICES[key] ? { name: SERVICES[key] } : null]))),
  'POST main/updatePermissions': (call, site) => {
    if (!findGroup(site, call.body.id)) return refusal('There is no such role group.')
    changeGroup(call, site)
    return success(asMap(call.user.permissions), 'The rights have been saved.')
  },

  'GET main/getSupAdminUsersGroupRole': ({ user }, site) => {
    const users = site.users.filter(({ societyId, flat_no }) => societyId === user.societyId && !flat_no)
    return success(users.map((one) => nonUnitRow(site, one)))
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
    Object.assign(user, placeIn(group))
    return success(undefined, 'The role has been assigned.')
  },
  'PUT main/society/:society/staff': ({ body }, site) => {
    customs(site).set(body.id - 700, JSON.stringify(body.custom))
    return success(undefined, 'The working clusters have been saved.')
  },

  'POST main/:society/billtypeadmin': ({ body }, site) => {
    const plan = site.society.billTypes.find(({ code }) => code === body.code)
    return plan ? success(JSON.stringify(planGroups(site).get(plan.id) ?? [1, 6])) : refusal('There is no such plan.')
  },
  'POST main/:society/billtypegroups': ({ body }, site) => {
    planGroups(site).set(body.billTypeId, body.groups)
    return { status: 'success', message: '', metadata: 'The permissions have been saved.' }
  },
}

import { ROLE_GROUPS } from '../accounts/people'
import { findById } from '../core/records'
import { refusal, success, type Handler, type Routes } from '../core/route'
import { nextId } from '../core/sampleHelpers'
import { getUnitDetails } from '../units/register'
import type { Graph } from './graph'
import { bySiteId, bySiteUuid, withNode, addNode, RECORD_GONE, listNodes, deleteNode, updateNode } from './handlers'
import { LAKEVIEW_UUID } from './sites'

/** The user id of groundstaff@demo.example. */
export const TECHNICIAN_ID = 3
export const SUPERVISOR_ID = 2
export const ADMIN_ID = 1
export const OTHER_TECHNICIAN_IDS = [11, 12, 13, 14, 15]

const TEAMS: [name: string, description: string, members: number[]][] = [
  ['Electrical', 'Power, lighting and generators', [11, 14]],
  ['Plumbing', 'Pumps, tanks and drains', [12, 15]],
  ['Fire and Safety', 'Fire systems and lifts', [TECHNICIAN_ID, 13]],
  ['Night Shift', '22:00 to 06:00', []],
]

/** User 16 has no node, because nobody has assigned work to this person yet. */
export function addPeople(graph: Graph): void {
  for (const user_id of [SUPERVISOR_ID, TECHNICIAN_ID, ...OTHER_TECHNICIAN_IDS]) {
    graph.add('EMPLOYEE', LAKEVIEW_UUID, { user_id, role: 'emp' })
  }
  for (const [Name, Description, members] of TEAMS) {
    const team = graph.add('TEAM', LAKEVIEW_UUID, { Name, Description })
    for (const user_id of members) graph.link(team, graph.findAll('EMPLOYEE', { user_id })[0]!)
  }
}

const ROLES = [
  { id: 1, name: 'admin', designation_name: 'Estate Manager' },
  { id: 2, name: 'supervisor', designation_name: 'Facility Supervisor' },
  { id: 3, name: 'groundstaff', designation_name: 'Technician' },
  { id: 4, name: 'resident', designation_name: 'Owner' },
  { id: 5, name: 'member', designation_name: 'Family Member' },
] as const

const addStaff: Handler = ({ body: { name, phone_no, email = '', group_id, on_duty, ...details }, user }, site) => {
  const { users } = site
  const staffRole = findById(ROLES, group_id)
  if (!staffRole) return { ...refusal('The staff member was not added.'), data: ['The role is required.'] }
  if (users.some((other) => other.phone_no === phone_no)) return refusal('This mobile number is taken.')
  const { name: role, designation_name } = staffRole
  const newFields = { id: nextId(users), name, phone_no, on_duty, email, token: '' }
  users.push({ ...user, ...newFields, role, designation_name, permissions: [...ROLE_GROUPS[designation_name]] })
  Object.assign(getUnitDetails(site, users.at(-1)!), details)
  return success({ user_id: newFields.id }, 'Staff added.')
}

const changeTeamMember = (action: 'link' | 'unlink', message: string) =>
  withNode('TEAM', (team, { body: { user_id } }, { graph }) => {
    const [member] = graph.findAll('EMPLOYEE', { user_id, site_uuid: team.site_uuid })
    if (!member) return RECORD_GONE
    graph[action](team, member)
    return success(team, message)
  })

export const peopleRoutes: Routes = {
  'GET main/nonresidents': ({ headers, user }, { users }) => {
    const siteId = JSON.parse(headers['dwl-auth'] ?? '{}')['site-id'] ?? user.societyId
    const isStaff = (role: string) => ['admin', 'supervisor', 'groundstaff'].includes(role)
    const staff = users.filter(({ id, societyId, role }) => (societyId === siteId || id === user.id) && isStaff(role))
    return success(
      staff.map(({ id, name, designation_name, role, phone_no, email }) => ({
        user_id: id,
        staff_id: 100 + id,
        name,
        designation_name,
        role_name: role,
        phone_no,
        email,
      })),
    )
  },
  'GET main/getRoles': () => ROLES,
  'GET main/constant/empstatus': () => ['ON DUTY', 'OFF DUTY', 'ON LEAVE', 'EMPLOYED'].map((name) => ({ name })),
  'POST main/addStaff': addStaff,
  'GET ppm/v3/employee': listNodes('EMPLOYEE', (query) => ({ ...bySiteId(query), user_id: Number(query.user_id) })),
  'POST ppm/v3/employee': addNode('EMPLOYEE'),
  'POST ppm/v3/team': addNode('TEAM', 'Team added.'),
  'PUT ppm/v3/team': (call, site) =>
    (call.body.user_id ? changeTeamMember('link', 'Member added.') : updateNode('TEAM', 'Team updated.'))(call, site),
  'DELETE ppm/v3/team': deleteNode('TEAM', 'Team deleted.'),
  'DELETE ppm/v3/team/employee': changeTeamMember('unlink', 'Member removed.'),
  'GET ppm/v3/teams': ({ query }, { graph }) =>
    success(
      graph.findAll('TEAM', bySiteUuid(query)).flatMap((t) => {
        const members = graph.getLinked(t, 'EMPLOYEE')
        return members.length ? members.map((e) => ({ t, e })) : [{ t }]
      }),
    ),
}

import { success, type Routes } from '../core/route'
import type { Graph } from './graph'
import { bySiteId, bySiteUuid, create, list } from './handlers'
import { LAKEVIEW_UUID } from './sites'

/** The user id of groundstaff@demo.example. */
export const TECHNICIAN = 3
export const SUPERVISOR = 2
export const OTHER_TECHNICIANS = [11, 12, 13, 14, 15]

const TEAMS: [name: string, description: string, members: number[]][] = [
  ['Electrical', 'Power, lighting and generators', [11, 14]],
  ['Plumbing', 'Pumps, tanks and drains', [12, 15]],
  ['Fire and Safety', 'Fire systems and lifts', [TECHNICIAN, 13]],
  ['Night Shift', '22:00 to 06:00', []],
]

/** User 16 has never been assigned to anything, and so has no node. */
export function addPeople(graph: Graph): void {
  for (const user_id of [SUPERVISOR, TECHNICIAN, ...OTHER_TECHNICIANS]) {
    graph.add('EMPLOYEE', LAKEVIEW_UUID, { user_id, role: 'emp' })
  }
  for (const [Name, Description, members] of TEAMS) {
    const team = graph.add('TEAM', LAKEVIEW_UUID, { Name, Description })
    for (const user_id of members) graph.link(team, graph.all('EMPLOYEE', { user_id })[0]!)
  }
}

export const peopleRoutes: Routes = {
  'GET main/nonresidents': ({ headers, user }, { users }) => {
    const siteId = JSON.parse(headers['dwl-auth'] ?? '{}')['site-id'] ?? user.societyId
    const isStaff = (role: string) => ['admin', 'supervisor', 'groundstaff'].includes(role)
    const staff = users.filter(({ id, societyId, role }) => (societyId === siteId || id === user.id) && isStaff(role))
    return success(staff.map(({ id, name, designation_name }) => ({ user_id: id, name, designation_name })))
  },
  'GET ppm/v3/employee': list('EMPLOYEE', (query) => ({ ...bySiteId(query), user_id: Number(query.user_id) })),
  'POST ppm/v3/employee': create('EMPLOYEE'),
  'GET ppm/v3/teams': ({ query }, { graph }) =>
    success(
      graph.all('TEAM', bySiteUuid(query)).flatMap((t) => {
        const members = graph.linked(t, 'EMPLOYEE')
        return members.length ? members.map((e) => ({ t, e })) : [{ t }]
      }),
    ),
}

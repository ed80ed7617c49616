// The register of staff. New members are added with the maintenance side's employees.
import type { User } from '../accounts/people'
import { refusal, success, type Call, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { detailsOf } from '../units/register'
import { staffRecord } from './lookUps'
import { complaintsOf } from './store'

const ROLES = ['admin', 'supervisor', 'groundstaff']

const rowOf = (site: Site, user: User) => ({
  ...staffRecord(user),
  id: user.id,
  email: user.email,
  designation_name: user.designation_name,
  group_id: ROLES.indexOf(user.role) + 1,
  report_to: user.role === 'groundstaff' ? 2 : 1,
  slot_start: '09:00:00',
  slot_end: '18:00:00',
  banned: 0,
  ...detailsOf(site, user),
})

export const allStaff = ({ user }: Call, site: Site) =>
  site.users
    .filter(({ societyId, role }) => societyId === user.societyId && ROLES.includes(role))
    .map((one) => rowOf(site, one))

const search =
  (fits: (row: AnyRecord, asked: string) => boolean): Handler =>
  (call, site) => {
    const found = allStaff(call, site).filter((row) => fits(row, call.params.asked!))
    return found.length ? found : refusal('No staff found.')
  }

export const groundStaffRoutes: Routes = {
  'GET main/getAllStaff': allStaff,
  'GET main/getStaffByName/:asked': search(({ name }, asked) => name.toLowerCase().startsWith(asked.toLowerCase())),
  'GET main/getStaffByType/:asked': search(({ staff_type }, asked) => staff_type === Number(asked)),
  'GET main/getStaffByPhone/:asked': search(({ phone_no }, asked) => phone_no === asked),
  'PUT main/updateStaff': ({ body: { id, name, phone_no, email, on_duty, ...details } }, site) => {
    const user = site.users.find((one) => one.id === id)
    if (!user) return refusal('There is no such staff member.')
    Object.assign(user, { name, phone_no, email, on_duty })
    Object.assign(detailsOf(site, user), details)
    return success(undefined, 'The staff member has been updated.')
  },
  'GET main/complaintByNumber/:number': (call, site) =>
    complaintsOf(site).find(({ com_no }) => com_no === call.params.number) ?? refusal('There is no such complaint.'),
}

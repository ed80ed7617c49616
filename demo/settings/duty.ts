import { STAFF_TYPES, toStaffRecord } from '../complaints/lookUps'
import { success, type Handler, type Routes } from '../core/route'

const listStaffByStatus =
  (role: string): Handler =>
  ({ params, user }, site) =>
    success(
      site.users
        .filter((other) => other.role === role && other.societyId === user.societyId)
        .map(toStaffRecord)
        .filter(({ on_duty }) => on_duty === params.status)
        .map(({ user_id, name, staff_type }) => ({
          id: user_id,
          name,
          staff_type: STAFF_TYPES.find(({ id }) => id === staff_type)?.name ?? null,
        })),
    )

export const dutyRoutes: Routes = {
  'GET main/getStaffByStatus/:status': listStaffByStatus('groundstaff'),
  'GET main/getSupervisorByStatus/:status': listStaffByStatus('supervisor'),
  'POST main/updateStaffStatus': ({ body }, site) => {
    for (const user of site.users) if (body.ids.includes(user.id)) user.on_duty = body.status
    return success(undefined, 'The duty status has been updated.')
  },
}

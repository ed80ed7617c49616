import { createCrudHandlers } from '../core/crudHandlers'
import { acknowledge, success, type AnyRecord, type Routes } from '../core/route'
import { perSite } from '../core/perSite'
import { getComplaints } from './store'

const levelHandlers = createCrudHandlers(
  perSite(() => [
    { id: 1, category: 'NOT_CLOSED', level: 2, name: 'Estate manager', emails: 'admin@demo.example' },
    { id: 2, category: 'NOT_CLOSED', level: 1, name: 'Supervisor', emails: 'supervisor@demo.example' },
    { id: 3, category: 'NOT_ASSIGNED', level: 1, name: 'Help desk', emails: null },
  ]),
  { name: 'level' },
)

const mappingHandlers = createCrudHandlers<AnyRecord & { id: number }>(
  perSite(() => [
    { id: 1, name: 'Leaks', complaint_category_id: 201, complaint_subcategory_id: 301, level: 1, notify: [1, 2] },
  ]),
  { name: 'escalation', jsonFields: ['notify'] },
)

export const complaintEscalationRoutes: Routes = {
  'GET main/v1/society/:society/escalationLevel': levelHandlers.list(),
  'POST main/v1/society/:society/addEscalationLevel': levelHandlers.add,
  'POST main/v1/society/:society/level/:level/updateEscalationLevel': levelHandlers.update,
  'POST main/v1/society/:society/level/:level/deleteEscalationLevel': levelHandlers.remove,
  'POST main/v1/society/:society/level/:level/escalateComplaint': acknowledge('The notices have been sent.'),
  'POST main/v1/society/:society/escalateComplaintbynature': acknowledge('The notices have been sent.'),
  'GET main/v1/society/:society/level/:level/escalatedComplaints': (call, site) => {
    const open = getComplaints(site).filter(({ status }) => status === 'Open')
    return success({ complaints: open.filter(({ staff_id }) => call.query.category !== 'NOT_ASSIGNED' || !staff_id) })
  },
  'GET main/complaintescalation': mappingHandlers.list(),
  'POST main/complaintescalation': mappingHandlers.add,
}

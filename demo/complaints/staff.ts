// The help desk's routes for technicians.
import { isFinished } from '@/common/complaints/statuses'
import { pagedReply, type Routes } from '../core/route'
import { addComment, getComments, getComplaints, updateComplaint } from './store'

export const staffComplaintRoutes: Routes = {
  'GET main/staff/mycomplaints': (call, site) => {
    const ownComplaints = getComplaints(site).filter(({ staff_id }) => staff_id === call.user.id)
    return pagedReply(call.query.all ? ownComplaints : ownComplaints.filter(({ status }) => !isFinished(status)), call)
  },
  'GET main/staff/comment/:id': getComments,
  'POST main/staff/addcomment': addComment,
  'PUT main/staff/updatecomplaint': updateComplaint,
}

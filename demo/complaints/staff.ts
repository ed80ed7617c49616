// The help desk as a technician reaches it.
import { isFinished } from '@/common/complaints/statuses'
import { pagedReply, type Routes } from '../core/route'
import { addComment, commentsOf, complaintsOf, updateComplaint } from './store'

export const staffComplaintRoutes: Routes = {
  'GET main/staff/mycomplaints': (call, site) => {
    const own = complaintsOf(site).filter(({ staff_id }) => staff_id === call.user.id)
    return pagedReply(call.query.all ? own : own.filter(({ status }) => !isFinished(status)), call)
  },
  'GET main/staff/comment/:id': commentsOf,
  'POST main/staff/addcomment': addComment,
  'PUT main/staff/updatecomplaint': updateComplaint,
}

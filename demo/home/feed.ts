// The complaint feed of the operations panel, and the people to whom its quick messages can be sent.
import { getComplaints } from '../complaints/store'
import { pagedReply, success, type Handler, type Routes } from '../core/route'
import { timestamp } from '../core/sampleHelpers'

const DAY = 86_400_000

const getComplaintFeed: Handler = (call, site) => {
  const openComplaints = getComplaints(site).filter(({ status }) => status !== 'Closed' && status !== 'Cancel')
  const since = new Date(Date.now() - DAY).toISOString().replace('T', ' ')
  const comment = site.helpDesk.comments.flatMap(({ comp_id, remarks, created_at }) => {
    const com_no = openComplaints.find(({ id }) => id === comp_id)?.com_no
    return com_no && created_at > since ? { com_no, remarks, tag: 'USER' } : []
  })
  return { max_time: timestamp(), complaint: pagedReply(openComplaints, call).data, comment: comment.reverse() }
}

export const feedRoutes: Routes = {
  'GET main/complaintFeed/:page': getComplaintFeed,
  'GET main/dashboardUserList/:role': ({ user }, site) =>
    success(
      site.users
        .filter(({ id, societyId }) => societyId === user.societyId && id !== user.id)
        .map(({ id, name, flat_no }) => ({ id, name, flat_no })),
    ),
}

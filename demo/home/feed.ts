// The complaint feed of the operations panel, and whom its quick message can go to.
import { complaintsOf } from '../complaints/store'
import { pagedReply, success, type Handler, type Routes } from '../core/route'
import { timestamp } from '../core/sample'

const DAY = 86_400_000

const feed: Handler = (call, site) => {
  const open = complaintsOf(site).filter(({ status }) => status !== 'Closed' && status !== 'Cancel')
  const since = new Date(Date.now() - DAY).toISOString().replace('T', ' ')
  const comment = site.helpDesk.comments.flatMap(({ comp_id, remarks, created_at }) => {
    const com_no = open.find(({ id }) => id === comp_id)?.com_no
    return com_no && created_at > since ? { com_no, remarks, tag: 'USER' } : []
  })
  return { max_time: timestamp(), complaint: pagedReply(open, call).data, comment: comment.reverse() }
}

export const feedRoutes: Routes = {
  'GET main/complaintFeed/:page': feed,
  'GET main/dashboardUserList/:role': ({ user }, site) =>
    success(
      site.users
        .filter(({ id, societyId }) => societyId === user.societyId && id !== user.id)
        .map(({ id, name, flat_no }) => ({ id, name, flat_no })),
    ),
}

import type { StatusCount } from '@/common/complaints/complaintRecord'
import { findById } from '../core/records'
import { refusal, success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { toLocalDay, timestamp } from '../core/sample'
import { allStaff } from './groundStaff'
import { STAFF_TYPES, staffRecord } from './lookUps'
import { searchRoutes } from './searches'
import { natures, subNatures } from './setUp'
import { addComment, commentsOf, complaintsOf, findComplaint, logComplaint, updateComplaint } from './store'

const staffOfNature = (call: Call, site: Site) =>
  allStaff(call, site).filter(({ complaint_category: id }) => id && (!call.params.id || id === Number(call.params.id)))

function counts(_: Call, site: Site): { countByStatus: StatusCount[] } {
  const complaints = complaintsOf(site)
  const statuses = site.society.constant.filter(({ type }) => type === 'complaintstatus')
  const countByStatus = statuses.map(({ name }) => {
    const all = complaints.filter(({ status }) => status === name)
    const ofToday = all.filter(({ updated_at }) => toLocalDay(updated_at) === toLocalDay(timestamp()))
    return { status: name, count: all.length, count_today: ofToday.length }
  })
  return { countByStatus }
}

const workload: Handler = (call, site) =>
  staffOfNature(call, site).map(({ user_id, name }) => {
    const own = complaintsOf(site).filter(({ staff_id }) => staff_id === user_id)
    const count = (status: string) => [status, own.filter((one) => one.status === status).length]
    return { name, ...Object.fromEntries(['Open', 'WIP', 'Hold', 'Reopen'].map(count)) }
  })

function assign(site: Site, ids: unknown[], staffId: unknown, more: object = {}) {
  const staff = findById(site.users, staffId)
  if (!staff) return refusal('There is no such staff member.')
  for (const id of ids) Object.assign(findComplaint(site, id) ?? {}, { staff_id: staff.id }, more)
  return success(undefined, `Assigned to ${staff.name}.`)
}

export const complaintRoutes: Routes = {
  ...searchRoutes,

  'GET main/allComplaintCount': counts,
  'GET main/allComplaintCountAndTypeList': (call, site) => ({
    complaintTypeList: natures(site),
    allComplaintCount: counts(call, site),
    staffTypeList: STAFF_TYPES,
    allStaff: allStaff(call, site),
  }),
  'GET main/complaintTypeList': (_, site) => natures(site),
  'GET main/getcomplaintsubcategory': (_, site) => success(subNatures(site)),
  'GET main/getcomplaintcategory': (_, site) =>
    success(
      natures(site).map(({ id, name }) => ({
        id,
        name,
        sub_catagory: subNatures(site).filter(({ complaint_category_id }) => complaint_category_id === id),
      })),
    ),

  'POST main/addComplaint': logComplaint,
  'PUT main/updateComplaint': updateComplaint,

  'GET main/comment/:id': commentsOf,
  'GET main/latestComment': (call, site) => {
    const newest = site.helpDesk.comments.toSorted((one, other) => other.created_at.localeCompare(one.created_at))
    const shown = newest.slice(0, Number(call.query.per_page) || 10)
    return success(shown.map((comment) => ({ ...comment, com_no: findComplaint(site, comment.comp_id)?.com_no })))
  },
  'POST main/addComment': addComment,
  'POST main/deletecomment': ({ body, user }, { helpDesk }) => {
    const at = helpDesk.comments.findIndex(({ id, created_by }) => id === body.id && created_by === user.id)
    if (at < 0) return refusal('Only its author can delete a comment.')
    helpDesk.comments.splice(at, 1)
    return success(undefined, 'The comment has been deleted.')
  },

  'GET main/getStaffTypeList': () => STAFF_TYPES,
  'GET main/staffDetail/:id': (call, site) => staffRecord(findById(site.users, call.params.id)!),
  'GET main/getStaffByComplaintCategory/:id': staffOfNature,
  'GET main/getStaffComplaintsStatusByType': workload,
  'GET main/getStaffComplaintsStatusByType/:id': workload,
  'PUT main/assignComplaintToStaff': ({ body: { id, staff, attendDate, attendTime } }, site) =>
    assign(site, [id], staff, { attendDate, attendTime }),
  'PUT main/assignComplaintsToStaff': ({ body }, site) => assign(site, body.complaint_ids, body.staff_id),
}

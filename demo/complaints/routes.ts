import type { StatusCount } from '@/common/complaints/complaintRecord'
import { findById } from '../core/records'
import { refusal, success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { toLocalDay, timestamp } from '../core/sampleHelpers'
import { getAllStaff } from './groundStaff'
import { STAFF_TYPES, toStaffRecord } from './lookUps'
import { searchRoutes } from './searches'
import { natures, subNatures } from './setUp'
import { addComment, getComments, getComplaints, findComplaint, logComplaint, updateComplaint } from './store'

const getStaffForNature = (call: Call, site: Site) =>
  getAllStaff(call, site).filter(
    ({ complaint_category: id }) => id && (!call.params.id || id === Number(call.params.id)),
  )

function getStatusCounts(_: Call, site: Site): { countByStatus: StatusCount[] } {
  const complaints = getComplaints(site)
  const statuses = site.society.constant.filter(({ type }) => type === 'complaintstatus')
  const countByStatus = statuses.map(({ name }) => {
    const withStatus = complaints.filter(({ status }) => status === name)
    const updatedToday = withStatus.filter(({ updated_at }) => toLocalDay(updated_at) === toLocalDay(timestamp()))
    return { status: name, count: withStatus.length, count_today: updatedToday.length }
  })
  return { countByStatus }
}

const listWorkloads: Handler = (call, site) =>
  getStaffForNature(call, site).map(({ user_id, name }) => {
    const assigned = getComplaints(site).filter(({ staff_id }) => staff_id === user_id)
    const toStatusCount = (status: string) => [status, assigned.filter((one) => one.status === status).length]
    return { name, ...Object.fromEntries(['Open', 'WIP', 'Hold', 'Reopen'].map(toStatusCount)) }
  })

function assignComplaints(site: Site, ids: unknown[], staffId: unknown, otherFields: object = {}) {
  const staff = findById(site.users, staffId)
  if (!staff) return refusal('There is no such staff member.')
  for (const id of ids) Object.assign(findComplaint(site, id) ?? {}, { staff_id: staff.id }, otherFields)
  return success(undefined, `Assigned to ${staff.name}.`)
}

export const complaintRoutes: Routes = {
  ...searchRoutes,

  'GET main/allComplaintCount': getStatusCounts,
  'GET main/allComplaintCountAndTypeList': (call, site) => ({
    complaintTypeList: natures(site),
    allComplaintCount: getStatusCounts(call, site),
    staffTypeList: STAFF_TYPES,
    allStaff: getAllStaff(call, site),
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

  'GET main/comment/:id': getComments,
  'GET main/latestComment': (call, site) => {
    const newestComments = site.helpDesk.comments.toSorted((one, other) =>
      other.created_at.localeCompare(one.created_at),
    )
    const shown = newestComments.slice(0, Number(call.query.per_page) || 10)
    return success(shown.map((comment) => ({ ...comment, com_no: findComplaint(site, comment.comp_id)?.com_no })))
  },
  'POST main/addComment': addComment,
  'POST main/deletecomment': ({ body, user }, { helpDesk }) => {
    const index = helpDesk.comments.findIndex(({ id, created_by }) => id === body.id && created_by === user.id)
    if (index < 0) return refusal('Only its author can delete a comment.')
    helpDesk.comments.splice(index, 1)
    return success(undefined, 'The comment has been deleted.')
  },

  'GET main/getStaffTypeList': () => STAFF_TYPES,
  'GET main/staffDetail/:id': (call, site) => toStaffRecord(findById(site.users, call.params.id)!),
  'GET main/getStaffByComplaintCategory/:id': getStaffForNature,
  'GET main/getStaffComplaintsStatusByType': listWorkloads,
  'GET main/getStaffComplaintsStatusByType/:id': listWorkloads,
  'PUT main/assignComplaintToStaff': ({ body: { id, staff, attendDate, attendTime } }, site) =>
    assignComplaints(site, [id], staff, { attendDate, attendTime }),
  'PUT main/assignComplaintsToStaff': ({ body }, site) => assignComplaints(site, body.complaint_ids, body.staff_id),
}

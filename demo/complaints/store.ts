// Functions that read and change complaints, for the routes of all apps.
import type { Complaint, ComplaintComment } from '@/common/complaints/complaintRecord'
import { DEMO_OTP } from '../accounts/people'
import { findById } from '../core/records'
import { refusal, success, type Call, type Site } from '../core/route'
import { nextId, timestamp } from '../core/sampleHelpers'
import { storeFile } from '../files/routes'
import { formatComplaintNumber } from './sampleComplaints'

/** The apps always send all fields, so an outdated record overwrites what others changed in the meantime. */
const CHANGEABLE_FIELDS = [
  ...['status', 'remarks', 'description', 'severity', 'amount', 'tax', 'spent_time', 'rating', 'staff_remarks'],
  ...['complaint_type', 'sub_category', 'sub_category_id', 'staff_id', 'attendDate', 'attendTime', 'schedule_date'],
]

const getUserName = (site: Site, id: unknown) => site.users.find((user) => user.id === id)?.name

export const findComplaint = (site: Site, id: unknown) => findById(site.helpDesk.complaints, id)

/** The complaints with the additional fields that lists show, newest first. */
export function getComplaints(site: Site): Complaint[] {
  return site.helpDesk.complaints.map((complaint) => ({
    ...complaint,
    complaint_id: complaint.id,
    display_unit_no: complaint.flat_no,
    staff_name: getUserName(site, complaint.staff_id) ?? null,
    comment_count: site.helpDesk.comments.filter(({ comp_id }) => comp_id === complaint.id).length,
  }))
}

export async function logComplaint({ body: { file, self_assign, ...fields }, user }: Call, site: Site) {
  if (!fields.complaint_type) return refusal('The nature of the complaint is missing.')
  const img_src = file ? await storeFile(site, file) : null
  const id = nextId(site.helpDesk.complaints)
  site.helpDesk.complaints.unshift({
    ...fields,
    id,
    com_no: formatComplaintNumber(site.societyId, id),
    status: 'Open',
    complaint_type: Number(fields.complaint_type),
    sub_category_id: Number(fields.sub_category_id) || null,
    constant_society_id: Number(fields.constant_society_id) || null,
    flat_no: fields.flat_no ?? (fields.constant_society_id ? null : user.flat_no),
    staff_id: self_assign ? user.id : null,
    sla: 3,
    ask_otp: 0,
    img_src,
    created_at: timestamp(),
    updated_at: timestamp(),
    created_by: user.id,
  })
  return success(undefined, `Complaint ${formatComplaintNumber(site.societyId, id)} has been logged.`)
}

/** The one-time code of the resident is always `DEMO_OTP`. */
export function updateComplaint({ body, user }: Call, site: Site) {
  const complaint = findComplaint(site, body.id)
  if (!complaint) return refusal('There is no such complaint.')
  const needsCode = complaint.ask_otp && body.status === 'Closed' && complaint.status !== 'Closed'
  if (needsCode && !body.force_update && body.otp !== DEMO_OTP) return refusal('The OTP is not right.')

  const changes = Object.entries(body).filter(([field]) => CHANGEABLE_FIELDS.includes(field))
  Object.assign(complaint, Object.fromEntries(changes), { updated_at: timestamp(), updated_by: user.id })
  return success(undefined, `Complaint ${complaint.com_no} has been updated.`)
}

/** The comments of the complaint `params.id`, newest first. */
export function getComments({ params }: Call, site: Site): ComplaintComment[] {
  const complaintComments = site.helpDesk.comments.filter(({ comp_id }) => comp_id === Number(params.id))
  return complaintComments
    .map((comment) => ({ ...comment, name: getUserName(site, comment.created_by) ?? '' }))
    .reverse()
}

export async function addComment({ body: { comp_id, remarks, file }, user }: Call, site: Site) {
  if (!findComplaint(site, comp_id) || !remarks) return refusal('The comment is not complete.')
  const img_src = file ? await storeFile(site, file) : null
  const { comments } = site.helpDesk
  const stamps = { created_by: user.id, created_at: timestamp() }
  comments.push({ id: nextId(comments), comp_id: Number(comp_id), remarks, img_src, ...stamps })
  return success(undefined, 'The comment has been added.')
}

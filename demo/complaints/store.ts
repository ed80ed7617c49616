// What the service does with complaints, whichever app asks.
import type { Complaint, ComplaintComment } from '@/common/complaints/complaintRecord'
import { DEMO_OTP } from '../accounts/people'
import { findById } from '../core/records'
import { refusal, success, type Call, type Site } from '../core/route'
import { nextId, timestamp } from '../core/sample'
import { storeFile } from '../files/routes'
import { complaintNumber } from './history'

/** What an update changes. The apps send the whole record, and an old one undoes what others did meanwhile. */
const CHANGEABLE = [
  ...['status', 'remarks', 'description', 'severity', 'amount', 'tax', 'spent_time', 'rating', 'staff_remarks'],
  ...['complaint_type', 'sub_category', 'sub_category_id', 'staff_id', 'attendDate', 'attendTime', 'schedule_date'],
]

const nameOf = (site: Site, id: unknown) => site.users.find((user) => user.id === id)?.name

export const findComplaint = (site: Site, id: unknown) => findById(site.helpDesk.complaints, id)

/** As lists show them, the newest first. */
export function complaintsOf(site: Site): Complaint[] {
  return site.helpDesk.complaints.map((complaint) => ({
    ...complaint,
    complaint_id: complaint.id,
    display_unit_no: complaint.flat_no,
    staff_name: nameOf(site, complaint.staff_id) ?? null,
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
    com_no: complaintNumber(site.societyId, id),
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
  return success(undefined, `Complaint ${complaintNumber(site.societyId, id)} has been logged.`)
}

/** The resident's one-time code is the demo site's usual one. */
export function updateComplaint({ body, user }: Call, site: Site) {
  const complaint = findComplaint(site, body.id)
  if (!complaint) return refusal('There is no such complaint.')
  const needsCode = complaint.ask_otp && body.status === 'Closed' && complaint.status !== 'Closed'
  if (needsCode && !body.force_update && body.otp !== DEMO_OTP) return refusal('The OTP is not right.')

  const changes = Object.entries(body).filter(([field]) => CHANGEABLE.includes(field))
  Object.assign(complaint, Object.fromEntries(changes), { updated_at: timestamp(), updated_by: user.id })
  return success(undefined, `Complaint ${complaint.com_no} has been updated.`)
}

/** Of the complaint `params.id`, the newest first. */
export function commentsOf({ params }: Call, site: Site): ComplaintComment[] {
  const own = site.helpDesk.comments.filter(({ comp_id }) => comp_id === Number(params.id))
  return own.map((comment) => ({ ...comment, name: nameOf(site, comment.created_by) ?? '' })).reverse()
}

export async function addComment({ body: { comp_id, remarks, file }, user }: Call, site: Site) {
  if (!findComplaint(site, comp_id) || !remarks) return refusal('The comment is not complete.')
  const img_src = file ? await storeFile(site, file) : null
  const { comments } = site.helpDesk
  const stamps = { created_by: user.id, created_at: timestamp() }
  comments.push({ id: nextId(comments), comp_id: Number(comp_id), remarks, img_src, ...stamps })
  return success(undefined, 'The comment has been added.')
}

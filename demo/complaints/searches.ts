import type { Complaint } from '@/common/complaints/complaintRecord'
import { pagedReply, type Call, type Handler, type Routes, type Site } from '../core/route'
import { toLocalDay } from '../core/sampleHelpers'
import { getComplaints } from './store'

type ComplaintFilter = (complaint: Complaint, values: Record<string, string | undefined>) => boolean

const hasDay = (day?: string): day is string => Boolean(day) && day !== 'null'

function isInPeriod(time: string | null | undefined, { from, to }: Parameters<ComplaintFilter>[1]): boolean {
  return (!hasDay(from) || toLocalDay(time) >= from) && (!hasDay(to) || toLocalDay(time) <= to)
}

/** The demo site treats a charge as paid when the complaint is closed. */
const matchesPayment: ComplaintFilter = ({ amount, status }, { paid, unpaid }) =>
  (paid !== 'true' && unpaid !== 'true') || (Number(amount) > 0 && (status === 'Closed') === (paid === 'true'))

const PAGED_SEARCHES: Record<string, ComplaintFilter> = {
  Status: (one, values) => one.status === values.data && isInPeriod(one.updated_at, values),
  Flat: (one, { data }) => one.flat_no === data,
  Staff: (one, { data }) => one.staff_id === Number(data),
  All: (one, values) => isInPeriod(one.created_at, values),
}

function matchesOwnSearch({ flat_no, created_by, status, complaint_type }: Complaint, { user, query }: Call): boolean {
  const shownStatus = status === 'Resolved' ? 'Closed' : status
  return (
    (created_by === user.id || (Boolean(flat_no) && flat_no === user.flat_no)) &&
    (!query.status || shownStatus === query.status) &&
    (!query.complaint_category || complaint_type === Number(query.complaint_category))
  )
}

/** Users who have a unit find only their own complaints and those of their unit. */
const findComplaints = (matches: ComplaintFilter, values: Call['query'], call: Call, site: Site) =>
  getComplaints(site).filter(
    (one) => matches(one, values) && matchesPayment(one, values) && (!call.user.flat_no || matchesOwnSearch(one, call)),
  )

const listComplaints =
  (matches: ComplaintFilter): Handler =>
  (call, site) =>
    findComplaints(matches, call.params, call, site)

export const searchRoutes: Routes = {
  'GET main/complaintBy': (call, site) => {
    const complaints = findComplaints(PAGED_SEARCHES[call.query.type!]!, call.query, call, site)
    const { data, metadata } = pagedReply(complaints, call)
    return { objects: data, perPage: metadata.per_page, pageNo: metadata.page_no, count: complaints.length }
  },
  'GET main/complaintByStaff/:id': listComplaints((one, { id }) => one.staff_id === Number(id)),
  'GET main/complaintByFlat/:unit/:paid/:unpaid': listComplaints((one, { unit }) => one.flat_no === unit),
  'GET main/complaintByFlat/:unit': listComplaints((one, { unit }) => one.flat_no === unit),
  'GET main/complaintByDateAndStatus/:from/:to/:data': listComplaints(PAGED_SEARCHES.Status!),
  'GET main/complaintByNumber/:number/:paid/:unpaid': listComplaints((one, { number }) => one.com_no.endsWith(number!)),
  'GET main/complaintByStatus/:status/:paid/:unpaid': listComplaints((one, { status }) => one.status === status),
  'GET main/complaintByType/:id/:paid/:unpaid': listComplaints((one, { id }) => one.complaint_type === Number(id)),
  'GET main/complaintByDate/:from/:to/:paid/:unpaid': listComplaints((one, values) =>
    isInPeriod(one.created_at, values),
  ),
  'GET main/complaintByCommon/:id/:from/:to/:paid/:unpaid': listComplaints(
    (one, values) => one.constant_society_id === Number(values.id) && isInPeriod(one.created_at, values),
  ),
  'GET main/my/complaints': (call, site) =>
    pagedReply(
      getComplaints(site).filter((one) => matchesOwnSearch(one, call)),
      call,
      100,
    ),
}

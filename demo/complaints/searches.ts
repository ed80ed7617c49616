import type { Complaint } from '@/common/complaints/complaintRecord'
import { pagedReply, type Call, type Handler, type Routes, type Site } from '../core/route'
import { toLocalDay } from '../core/sample'
import { complaintsOf } from './store'

type Test = (complaint: Complaint, given: Record<string, string | undefined>) => boolean

const isGiven = (day?: string): day is string => Boolean(day) && day !== 'null'

function isWithin(stamp: string | null | undefined, { from, to }: Parameters<Test>[1]): boolean {
  return (!isGiven(from) || toLocalDay(stamp) >= from) && (!isGiven(to) || toLocalDay(stamp) <= to)
}

/** The demo site takes a charge as paid once its complaint is closed. */
const fitsPayment: Test = ({ amount, status }, { paid, unpaid }) =>
  (paid !== 'true' && unpaid !== 'true') || (Number(amount) > 0 && (status === 'Closed') === (paid === 'true'))

const PAGED: Record<string, Test> = {
  Status: (one, given) => one.status === given.data && isWithin(one.updated_at, given),
  Flat: (one, { data }) => one.flat_no === data,
  Staff: (one, { data }) => one.staff_id === Number(data),
  All: (one, given) => isWithin(one.created_at, given),
}

function isMine({ flat_no, created_by, status, complaint_type }: Complaint, { user, query }: Call): boolean {
  const shownAs = status === 'Resolved' ? 'Closed' : status
  return (
    (created_by === user.id || (Boolean(flat_no) && flat_no === user.flat_no)) &&
    (!query.status || shownAs === query.status) &&
    (!query.complaint_category || complaint_type === Number(query.complaint_category))
  )
}

/** Those who live on the site find only their unit's complaints. */
const find = (fits: Test, given: Call['query'], call: Call, site: Site) =>
  complaintsOf(site).filter(
    (one) => fits(one, given) && fitsPayment(one, given) && (!call.user.flat_no || isMine(one, call)),
  )

const listed =
  (fits: Test): Handler =>
  (call, site) =>
    find(fits, call.params, call, site)

export const searchRoutes: Routes = {
  'GET main/complaintBy': (call, site) => {
    const found = find(PAGED[call.query.type!]!, call.query, call, site)
    const { data, metadata } = pagedReply(found, call)
    return { objects: data, perPage: metadata.per_page, pageNo: metadata.page_no, count: found.length }
  },
  'GET main/complaintByStaff/:id': listed((one, { id }) => one.staff_id === Number(id)),
  'GET main/complaintByFlat/:unit/:paid/:unpaid': listed((one, { unit }) => one.flat_no === unit),
  'GET main/complaintByFlat/:unit': listed((one, { unit }) => one.flat_no === unit),
  'GET main/complaintByDateAndStatus/:from/:to/:data': listed(PAGED.Status!),
  'GET main/complaintByNumber/:number/:paid/:unpaid': listed((one, { number }) => one.com_no.endsWith(number!)),
  'GET main/complaintByStatus/:status/:paid/:unpaid': listed((one, { status }) => one.status === status),
  'GET main/complaintByType/:id/:paid/:unpaid': listed((one, { id }) => one.complaint_type === Number(id)),
  'GET main/complaintByDate/:from/:to/:paid/:unpaid': listed((one, given) => isWithin(one.created_at, given)),
  'GET main/complaintByCommon/:id/:from/:to/:paid/:unpaid': listed(
    (one, given) => one.constant_society_id === Number(given.id) && isWithin(one.created_at, given),
  ),
  'GET main/my/complaints': (call, site) =>
    pagedReply(
      complaintsOf(site).filter((one) => isMine(one, call)),
      call,
      100,
    ),
}

import type { Complaint } from '@/common/complaints/complaintRecord'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { isDayBetween } from '../core/records'
import { csvReply, getParameters, publicHandler, type Call, type Handler, type Routes, type Site } from '../core/route'
import { toLocalDay } from '../core/sampleHelpers'
import { jobCards } from './jobCards'
import { STAFF_TYPES, NATURE_BY_STAFF_ID } from './lookUps'
import { natures } from './setUp'
import { getComplaints } from './store'

const STATUS_COLUMNS = {
  open: 'Open',
  wip: 'WIP',
  closed: 'Closed',
  onhold: 'Hold',
  reopen: 'Reopen',
  cancel: 'Cancel',
}

function findComplaints(call: Call, site: Site): Complaint[] {
  const { from = '', to, unit, staff, till_dated_status: statuses } = getParameters(call)
  return getComplaints(site)
    .filter(({ created_at }) => isDayBetween(toLocalDay(created_at), from, to))
    .filter(({ flat_no, staff_id }) => (!unit || flat_no === unit) && (!staff || staff_id === Number(staff)))
    .filter(({ status }) => !statuses || statuses.split(',').includes(status))
}

const getNatureName = (site: Site, one: Complaint) => natures(site).find(({ id }) => id === one.complaint_type)?.name

/** Returns one row for each different heading from `getHeading`. The counts by status are texts. */
const listCountsBy =
  (getHeading: (complaint: Complaint, site: Site) => object | false): Handler =>
  (call, site) => {
    const complaints = findComplaints(call, site).filter((one) => getHeading(one, site))
    const getHeadingKey = (one: Complaint) => JSON.stringify(getHeading(one, site))
    return [...new Set(complaints.map(getHeadingKey))].map((key) => {
      const group = complaints.filter((one) => getHeadingKey(one) === key)
      const counts = Object.entries(STATUS_COLUMNS).map(([name, statusName]) => [
        name,
        `${group.filter(({ status }) => status === statusName).length}`,
      ])
      const charges = group.map((one) => parseAmount(one.amount)).filter(Boolean)
      return {
        ...JSON.parse(key),
        ...Object.fromEntries(counts),
        total: group.length,
        paid: charges.length,
        amount: sumAmounts(charges),
      }
    })
  }

const listCountsByDate = listCountsBy(({ created_at }) => ({ date: toLocalDay(created_at) }))
const listCountsByNature = listCountsBy((one, site) => ({ name: getNatureName(site, one) }))
const listCountsByStaff = listCountsBy(
  ({ staff_id, staff_name }) =>
    Boolean(staff_id) && { name: staff_name, staff_type: STAFF_TYPES[NATURE_BY_STAFF_ID[staff_id!]! - 201]?.name },
)

const listJobCards: Handler = (call, site) =>
  findComplaints(call, site).flatMap((one) =>
    jobCards(site)
      .filter(({ complaint_id }) => complaint_id === one.id)
      .map((card) => ({
        ...card,
        flat_no: one.flat_no,
        raised_by: site.users.find(({ id }) => id === one.created_by)?.name,
        complaint_type: getNatureName(site, one),
        sgst: parseAmount(card.tax) / 2,
        cgst: parseAmount(card.tax) / 2,
      })),
  )

/**
 * A link can open this report without a session. The page can't load the natures then, so the rows contain their names.
 */
const listConsolidated = publicHandler((call, site) => ({
  detail: findComplaints(call, site).map((one) => ({ ...one, complaint_type: getNatureName(site, one) })),
}))

export const complaintReportRoutes: Routes = {
  'GET main/getComplaintReportsByDate/:from/:to': listCountsByDate,
  'GET main/getComplaintReportsByDate/:from/:to/:unit': listCountsByDate,
  'GET main/getStaffComplaintReportsByDate/:from/:to': listCountsByStaff,
  'GET main/getNatureComplaintReportsByDate/:from/:to': listCountsByNature,
  'GET main/getNatureComplaintReportAsOn/:since/:to': listCountsByNature,
  'GET main/getComplaintAndJobCardReportsByDate/:from/:to': listJobCards,
  'GET main/getComplaintAndJobCardReportsByDate/:from/:to/:unit': listJobCards,
  'GET main/getCurrentConsolidatedComplaintReport/:society/:from/:to': listConsolidated,
  'GET main/complaintByStaffIdDate/:staff/:from/:to': findComplaints,
  'GET main/report/complaintreport': (call, site) =>
    csvReply(
      findComplaints(call, site).map(({ com_no, flat_no, status }) => ({
        Number: com_no,
        Unit: flat_no,
        Status: status,
      })),
    ),
}

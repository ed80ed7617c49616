import type { Complaint } from '@/common/complaints/complaintRecord'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { isDayBetween } from '../core/records'
import { csvReply, getParameters, publicHandler, type Call, type Handler, type Routes, type Site } from '../core/route'
import { toLocalDay } from '../core/sample'
import { jobCardsOf } from './jobCards'
import { STAFF_TYPES, TRADES } from './lookUps'
import { natures } from './setUp'
import { complaintsOf } from './store'

const COUNTED = { open: 'Open', wip: 'WIP', closed: 'Closed', onhold: 'Hold', reopen: 'Reopen', cancel: 'Cancel' }

function logged(call: Call, site: Site): Complaint[] {
  const { from = '', to, unit, staff, till_dated_status: statuses } = getParameters(call)
  return complaintsOf(site)
    .filter(({ created_at }) => isDayBetween(toLocalDay(created_at), from, to))
    .filter(({ flat_no, staff_id }) => (!unit || flat_no === unit) && (!staff || staff_id === Number(staff)))
    .filter(({ status }) => !statuses || statuses.split(',').includes(status))
}

const natureOf = (site: Site, one: Complaint) => natures(site).find(({ id }) => id === one.complaint_type)?.name

/** One row for each heading that `headOf` gives, with its counts as texts. */
const countedBy =
  (headOf: (complaint: Complaint, site: Site) => object | false): Handler =>
  (call, site) => {
    const all = logged(call, site).filter((one) => headOf(one, site))
    const keyOf = (one: Complaint) => JSON.stringify(headOf(one, site))
    return [...new Set(all.map(keyOf))].map((key) => {
      const own = all.filter((one) => keyOf(one) === key)
      const counts = Object.entries(COUNTED).map(([name, is]) => [
        name,
        `${own.filter(({ status }) => status === is).length}`,
      ])
      const charges = own.map((one) => parseAmount(one.amount)).filter(Boolean)
      return {
        ...JSON.parse(key),
        ...Object.fromEntries(counts),
        total: own.length,
        paid: charges.length,
        amount: sumAmounts(charges),
      }
    })
  }

const byDate = countedBy(({ created_at }) => ({ date: toLocalDay(created_at) }))
const byNature = countedBy((one, site) => ({ name: natureOf(site, one) }))
const byStaff = countedBy(
  ({ staff_id, staff_name }) =>
    Boolean(staff_id) && { name: staff_name, staff_type: STAFF_TYPES[TRADES[staff_id!]! - 201]?.name },
)

const cards: Handler = (call, site) =>
  logged(call, site).flatMap((one) =>
    jobCardsOf(site)
      .filter(({ complaint_id }) => complaint_id === one.id)
      .map((card) => ({
        ...card,
        flat_no: one.flat_no,
        raised_by: site.users.find(({ id }) => id === one.created_by)?.name,
        complaint_type: natureOf(site, one),
        sgst: parseAmount(card.tax) / 2,
        cgst: parseAmount(card.tax) / 2,
      })),
  )

/** It is also opened by link, where no session and no list of natures is at hand. */
const consolidated = publicHandler((call, site) => ({
  detail: logged(call, site).map((one) => ({ ...one, complaint_type: natureOf(site, one) })),
}))

export const complaintReportRoutes: Routes = {
  'GET main/getComplaintReportsByDate/:from/:to': byDate,
  'GET main/getComplaintReportsByDate/:from/:to/:unit': byDate,
  'GET main/getStaffComplaintReportsByDate/:from/:to': byStaff,
  'GET main/getNatureComplaintReportsByDate/:from/:to': byNature,
  'GET main/getNatureComplaintReportAsOn/:since/:to': byNature,
  'GET main/getComplaintAndJobCardReportsByDate/:from/:to': cards,
  'GET main/getComplaintAndJobCardReportsByDate/:from/:to/:unit': cards,
  'GET main/getCurrentConsolidatedComplaintReport/:society/:from/:to': consolidated,
  'GET main/complaintByStaffIdDate/:staff/:from/:to': logged,
  'GET main/report/complaintreport': (call, site) =>
    csvReply(
      logged(call, site).map(({ com_no, flat_no, status }) => ({ Number: com_no, Unit: flat_no, Status: status })),
    ),
}

import type { JobCard } from '@/admin/help-desk/complaints/job-cards/jobCard'
import { sumAmounts } from '@/common/format/money'
import { findById } from '../core/records'
import { refusal, success, type Call, type Routes, type Site } from '../core/route'
import { toLocalDay } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { getComplaints, findComplaint } from './store'

type StoredJobCard = JobCard & { complaint_id: number }

const TAX_RATE = '18'

function createJobCard(site: Site, complaint_id: number, start_time: string, serial: number): StoredJobCard {
  const { com_no, staff_id } = findComplaint(site, complaint_id)!
  const staff_name = findById(site.users, staff_id)?.name
  return { doc_id: `JC-${1000 + serial}`, complaint_id, com_no, staff_name, start_time, end_time: null, charge: null }
}

/** Complaints in progress have an open job card, and finished complaints a finished one. */
export const jobCards = perSite((site) =>
  site.helpDesk.complaints
    .filter(({ staff_id, status }) => staff_id && ['WIP', 'Resolved', 'Closed'].includes(status))
    .map(({ id, status, created_at }, index): StoredJobCard => {
      const day = toLocalDay(created_at)
      const workDone = { action_taken: 'Replaced the worn part and tested it.', labour_hour: '1.50' }
      const finishedFields = {
        ...workDone,
        end_time: `${day} 12:00:00`,
        charge: '500.00',
        tax: '90.00',
        total_amount: '590.00',
      }
      return { ...createJobCard(site, id, `${day} 10:30:00`, index), ...(status !== 'WIP' && finishedFields) }
    }),
)

function generateJobCard({ params: { id, day, time } }: Call, site: Site) {
  if (!findComplaint(site, id)?.staff_id) return refusal('Assign the complaint to a staff member first.')
  const card = createJobCard(site, Number(id), `${day} ${time}`, jobCards(site).length)
  jobCards(site).push(card)
  return success(undefined, `Job card ${card.doc_id} has been generated.`)
}

function updateJobCard({ body }: Call, site: Site) {
  const card = jobCards(site).find(({ doc_id }) => doc_id === body.doc_id)
  if (!card) return refusal('There is no such job card.')
  const { start_d, start_t, end_d, end_t, action_taken, labour_hour, charge, tax } = body
  const times = { start_time: `${start_d} ${start_t}`, end_time: end_d ? `${end_d} ${end_t ?? '00:00:00'}` : null }
  Object.assign(card, times, { action_taken, labour_hour, charge, tax, total_amount: sumAmounts([charge, tax]) })
  return success(undefined, 'The job card has been updated.')
}

export const jobCardRoutes: Routes = {
  'GET main/getJobCards/:id': ({ params }, site) => ({
    cards: jobCards(site).filter(({ complaint_id }) => complaint_id === Number(params.id)),
    tax: TAX_RATE,
  }),
  'GET main/generateJobCard/:id/:day/:time': generateJobCard,
  'POST main/updateJobCard': updateJobCard,
  'GET main/complaintById/:id': (call, site) => getComplaints(site).filter(({ id }) => id === Number(call.params.id)),
}

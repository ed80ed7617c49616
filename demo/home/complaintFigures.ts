// Data for the home's widgets about complaints, computed from the complaints of the help desk.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { natures } from '../complaints/setUp'
import { getComplaints } from '../complaints/store'
import { isDayBetween } from '../core/records'
import { success, type Routes } from '../core/route'
import { DAY, toLocalDay, groupBy, pastDays } from '../core/sampleHelpers'

const FINISHED_STATUSES = ['Resolved', 'Closed', 'Cancel']

const getEndDay = ({ status, updated_at, created_at }: Complaint) =>
  FINISHED_STATUSES.includes(status) ? toLocalDay(updated_at ?? created_at) : '9999'

/** Counts the complaints as they were at the end of a day. */
function countOnDay(date: string, complaints: { from: string; to: string; sla: number }[]) {
  const open = complaints.filter(({ from, to }) => from <= date && date < to)
  const overdue = open.filter(({ from, sla }) => Date.parse(date) - Date.parse(from) >= sla * DAY)
  return { date, open: open.length, closed: complaints.filter(({ to }) => to === date).length, overdue: overdue.length }
}

export const complaintFigureRoutes: Routes = {
  'GET main/complaintcountbycategory': (call, site) => {
    const complaints = getComplaints(site)
    const countOfNature = (id: number) => complaints.filter(({ complaint_type }) => complaint_type === id).length
    return success(natures(site).map(({ id, name }) => ({ id, name, total_staff: String(countOfNature(id)) })))
  },
  'GET main/kpi/getComplaintSummary': (call, site) => {
    const { from, to, complaint_type: type } = call.query
    const complaints = getComplaints(site).filter(({ complaint_type }) => !type || complaint_type === +type)
    const periods = complaints.map((one) => ({
      from: toLocalDay(one.created_at),
      to: getEndDay(one),
      sla: one.sla ?? Infinity,
    }))
    const logged = complaints.filter(({ created_at }) => isDayBetween(toLocalDay(created_at), from, to))
    const statuses = groupBy(logged, ({ status }) => status).map(([status, group]) => ({ status, count: group.length }))
    return success({ count: pastDays(from, to).map((date) => countOnDay(date, periods)), summary: { statuses } })
  },
}

// What the home's widgets ask about complaints, worked out from those that the help desk shows.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { natures } from '../complaints/setUp'
import { complaintsOf } from '../complaints/store'
import { isDayBetween } from '../core/records'
import { success, type Routes } from '../core/route'
import { DAY, toLocalDay, groupBy, pastDays } from '../core/sample'

const OVER = ['Resolved', 'Closed', 'Cancel']

const endOf = ({ status, updated_at, created_at }: Complaint) =>
  OVER.includes(status) ? toLocalDay(updated_at ?? created_at) : '9999'

/** As they stood in the evening of a day. */
function countsOn(date: string, complaints: { from: string; to: string; sla: number }[]) {
  const open = complaints.filter(({ from, to }) => from <= date && date < to)
  const overdue = open.filter(({ from, sla }) => Date.parse(date) - Date.parse(from) >= sla * DAY)
  return { date, open: open.length, closed: complaints.filter(({ to }) => to === date).length, overdue: overdue.length }
}

export const complaintFigureRoutes: Routes = {
  'GET main/complaintcountbycategory': (call, site) => {
    const complaints = complaintsOf(site)
    const countOf = (id: number) => complaints.filter(({ complaint_type }) => complaint_type === id).length
    return success(natures(site).map(({ id, name }) => ({ id, name, total_staff: String(countOf(id)) })))
  },
  'GET main/kpi/getComplaintSummary': (call, site) => {
    const { from, to, complaint_type: type } = call.query
    const complaints = complaintsOf(site).filter(({ complaint_type }) => !type || complaint_type === +type)
    const spans = complaints.map((one) => ({ from: toLocalDay(one.created_at), to: endOf(one), sla: one.sla ?? Infinity }))
    const logged = complaints.filter(({ created_at }) => isDayBetween(toLocalDay(created_at), from, to))
    const statuses = groupBy(logged, ({ status }) => status).map(([status, own]) => ({ status, count: own.length }))
    return success({ count: pastDays(from, to).map((date) => countsOn(date, spans)), summary: { statuses } })
  },
}

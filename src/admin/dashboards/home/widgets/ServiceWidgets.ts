import { DWLService } from '@/admin/services/DWLService'
import { agingChart, escalationChart, type Counted } from '@/admin/dashboards/service-dashboard/serviceCharts'
import { DataService } from '@/common/http/DataService'
import { createSeriesChart } from './charts'
import { Widgets } from './Widgets'

const AGING_CHART = 'complaint-aging_chart'
const ESCALATION_CHART = 'complaint-escalation_chart'

/** The day's figures of the help desk and its staff, as the service dashboard has them. */
export class ServiceWidgets extends Widgets {
  /** Today's, by status. */
  complaints: Record<string, object[]> = { Open: [], Closed: [], WIP: [], Resolved: [] }
  /** The width of an age band, in days. */
  comAgeIntval = 5
  // An empty reply leaves the last rows of these, and their charts.
  complaintAging: Counted<'duration'>[] = []
  complaintEscalationCount: Counted<'level'>[] = []
  staffByCategory: Counted<'name'>[] = []

  async getTodaysComplaintByStatus(status?: string): Promise<void> {
    if (!status) return
    const rows = await this.host.rowsOrThrow<object>(`today ${status}`, DWLService.getTodaysComplaintByStatus(status))
    if (rows) this.complaints = { ...this.complaints, [status]: rows }
  }

  async getComplaintAging(interval = this.comAgeIntval): Promise<void> {
    const request = DataService.getRequest('complaintaging', { interval })
    const rows = await this.host.rowsOrThrow<Counted<'duration'>>(AGING_CHART, request)
    if (!rows?.length) return
    this.complaintAging = rows
    this.drawChart(AGING_CHART, createSeriesChart(agingChart(rows)))
  }

  async getComplaintEscalationCount(): Promise<void> {
    const request = DataService.getRequest('complaintcountbyescalation')
    const rows = await this.host.rowsOrThrow<Counted<'level'>>(ESCALATION_CHART, request)
    if (!rows?.length) return
    this.complaintEscalationCount = rows
    this.drawChart(ESCALATION_CHART, createSeriesChart(escalationChart(rows)))
  }

  async getStaffByCategory(): Promise<void> {
    const request = DataService.getRequest('staffcountbycategory')
    const rows = await this.host.rowsOrThrow<Counted<'name'>>('staffByCategory', request)
    if (rows?.length) this.staffByCategory = rows
  }
}

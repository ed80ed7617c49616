import { DWLService } from '@/admin/services/DWLService'
import { agingChart, escalationChart, type Counted } from '@/admin/dashboards/service-dashboard/serviceCharts'
import { DataService } from '@/common/http/DataService'
import { series } from './charts'
import { Widgets } from './Widgets'

const AGING = 'complaint-aging_chart'
const ESCALATION = 'complaint-escalation_chart'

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
    const rows = await this.host.fetchRows<object>(`today ${status}`, DWLService.getTodaysComplaintByStatus(status))
    if (rows) this.complaints = { ...this.complaints, [status]: rows }
  }

  async getComplaintAging(interval = this.comAgeIntval): Promise<void> {
    const request = DataService.getRequest('complaintaging', { interval })
    const rows = await this.host.fetchRows<Counted<'duration'>>(AGING, request)
    if (!rows?.length) return
    this.complaintAging = rows
    this.draw(AGING, series(agingChart(rows)))
  }

  async getComplaintEscalationCount(): Promise<void> {
    const request = DataService.getRequest('complaintcountbyescalation')
    const rows = await this.host.fetchRows<Counted<'level'>>(ESCALATION, request)
    if (!rows?.length) return
    this.complaintEscalationCount = rows
    this.draw(ESCALATION, series(escalationChart(rows)))
  }

  async getStaffByCategory(): Promise<void> {
    const request = DataService.getRequest('staffcountbycategory')
    const rows = await this.host.fetchRows<Counted<'name'>>('staffByCategory', request)
    if (rows?.length) this.staffByCategory = rows
  }
}

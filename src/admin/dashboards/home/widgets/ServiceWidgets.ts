import { DWLService } from '@/admin/services/DWLService'
import {
  createAgingChart,
  createEscalationChart,
  type CountRow,
} from '@/admin/dashboards/service-dashboard/serviceCharts'
import { DataService } from '@/common/http/DataService'
import { createSeriesChart } from './charts'
import { Widgets } from './Widgets'

const AGING_CHART = 'complaint-aging_chart'
const ESCALATION_CHART = 'complaint-escalation_chart'

/** Counts of complaints and staff. The `ServiceDashboard` screen shows the same charts. */
export class ServiceWidgets extends Widgets {
  /** Today's complaints, by status. */
  complaints: Record<string, object[]> = { Open: [], Closed: [], WIP: [], Resolved: [] }
  /** How many days each age group of complaints covers. */
  comAgeIntval = 5
  // If a reply is empty, these fields and their charts keep the previous data.
  complaintAging: CountRow<'duration'>[] = []
  complaintEscalationCount: CountRow<'level'>[] = []
  staffByCategory: CountRow<'name'>[] = []

  async getTodaysComplaintByStatus(status?: string): Promise<void> {
    if (!status) return
    const rows = await this.host.getListOrThrow<object>(
      `today ${status}`,
      DWLService.getTodaysComplaintByStatus(status),
    )
    if (rows) this.complaints = { ...this.complaints, [status]: rows }
  }

  async getComplaintAging(interval = this.comAgeIntval): Promise<void> {
    const request = DataService.getRequest('complaintaging', { interval })
    const rows = await this.host.getListOrThrow<CountRow<'duration'>>(AGING_CHART, request)
    if (!rows?.length) return
    this.complaintAging = rows
    this.drawChart(AGING_CHART, createSeriesChart(createAgingChart(rows)))
  }

  async getComplaintEscalationCount(): Promise<void> {
    const request = DataService.getRequest('complaintcountbyescalation')
    const rows = await this.host.getListOrThrow<CountRow<'level'>>(ESCALATION_CHART, request)
    if (!rows?.length) return
    this.complaintEscalationCount = rows
    this.drawChart(ESCALATION_CHART, createSeriesChart(createEscalationChart(rows)))
  }

  async getStaffByCategory(): Promise<void> {
    const request = DataService.getRequest('staffcountbycategory')
    const rows = await this.host.getListOrThrow<CountRow<'name'>>('staffByCategory', request)
    if (rows?.length) this.staffByCategory = rows
  }
}

import {
  getSmsConfiguration,
  smsBalanceIn,
  type SmsBalance,
} from '@/admin/communication/messages/campaigns/SmsBalanceController'
import { DWLService } from '@/admin/services/DWLService'
import { Screen } from '@/admin/shell/Screen'
import { getComplaintType } from '@/admin/dashboards/unit-overview/complaintTypes'
import type { Complaint } from '@/common/complaints/complaintRecord'
import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { listIn, Loaded } from '@/common/screen/Loaded'
import type { Counted, StaffSummary } from './serviceCharts'
import { TenantExpiry } from './TenantExpiry'

const STATUSES = ['Open', 'WIP', 'Resolved', 'Closed']

const listAt = <Row>(path: string, query?: () => Query) =>
  new Loaded(() => DataService.getRequest(path, query?.()), listIn<Row>)

/** The day's figures of the help desk, the staff and the site. Each loads and fails by itself. */
export class AdmDsbController extends Screen {
  /** The width of an age band, in days. */
  comAgeIntval = 5
  readonly complaints = STATUSES.map((status) => ({
    status,
    list: this.has(new Loaded(() => DWLService.getTodaysComplaintByStatus(status), listIn<Complaint>)),
  }))
  readonly complaintAging = this.has(listAt<Counted<'duration'>>('complaintaging', () => this.agingQuery))
  readonly complaintEscalationCount = this.has(listAt<Counted<'level'>>('complaintcountbyescalation'))
  readonly staffByCategory = this.has(listAt<Counted<'name'>>('staffcountbycategory'))
  readonly users = this.has(listAt<{ last_login?: unknown }>('getNonLoginUsers'))
  readonly vmsSummary = this.has(
    new Loaded(
      () => DataService.getVMSRequest<ApiReply<StaffSummary>>(DataService.own('getvisitAndstaffsummary')),
      ({ data }) => data,
      {},
    ),
  )
  readonly notifyDetails = this.has(
    new Loaded(getSmsConfiguration, (reply): Partial<SmsBalance> => smsBalanceIn(reply) ?? {}),
  )
  readonly expiry = this.has(new TenantExpiry(this.shell))

  get loggedinUsers(): number {
    return this.users.value?.filter(({ last_login }) => last_login).length ?? 0
  }

  get nonloggedinUsers(): number {
    return (this.users.value?.length ?? 0) - this.loggedinUsers
  }

  private get agingQuery(): Query {
    return { interval: this.comAgeIntval }
  }

  override start(): void {
    this.expiry.start()
    void this.newest('types', getComplaintType())
    this.refresh()
  }

  refresh(): void {
    const { complaintAging, complaintEscalationCount, staffByCategory, users, vmsSummary, notifyDetails } = this
    const figures = [complaintAging, complaintEscalationCount, staffByCategory, users, vmsSummary, notifyDetails]
    for (const part of [...this.complaints.map(({ list }) => list), ...figures]) void part.load()
  }

  async getComplaintAging(interval: number): Promise<void> {
    this.comAgeIntval = interval
    await this.complaintAging.load()
  }
}

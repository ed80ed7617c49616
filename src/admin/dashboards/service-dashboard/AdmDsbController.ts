/*
 * Loads the figures of the service dashboard into separate records, so that each can arrive or
 * fail without holding up the others. Starting the screen starts the tenancy reminder, requests
 * the complaint types and then calls the same refresh that can be repeated later. The user counts
 * are derived from the loaded list instead of being stored, and the aging request reads the group
 * width at the moment it is sent.
 */
import {
  loadSmsConfiguration,
  parseSmsBalance,
  type SmsBalance,
} from '@/admin/communication/messages/campaigns/SmsBalanceController'
import { DWLService } from '@/admin/services/DWLService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { loadComplaintTypes } from '@/admin/dashboards/unit-overview/complaintTypes'
import type { Complaint } from '@/common/complaints/complaintRecord'
import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import type { CountRow, StaffSummary } from './serviceCharts'
import { TenantExpiry } from './TenantExpiry'

/**
 * The order here is also the order of the `complaints` lists.
 */
const SHOWN_STATUSES = ['Open', 'WIP', 'Resolved', 'Closed']

/**
 * The query is a function, so it is evaluated again at each load. A plain object would keep the
 * values from the time the loader was created.
 */
const createListLoader = <Row>(path: string, query?: () => Query) =>
  new LoadedRecord(() => DataService.getRequest(path, query?.()), getRowsIfList<Row>)

/** Today's figures for the help desk, the staff and the site. Each figure is loaded by its own request. */
export class AdmDsbController extends AdminScreen {
  /** Open complaints are counted in groups by age. This is the width of a group, in days. */
  comAgeIntval = 5
  readonly complaints = SHOWN_STATUSES.map((status) => ({
    status,
    list: this.addController(
      new LoadedRecord(() => DWLService.getTodaysComplaintByStatus(status), getRowsIfList<Complaint>),
    ),
  }))
  /**
   * Reads `agingQuery` when it loads, so a changed `comAgeIntval` takes effect with the next load.
   */
  readonly complaintAging = this.addController(
    createListLoader<CountRow<'duration'>>('complaintaging', () => this.agingQuery),
  )
  readonly complaintEscalationCount = this.addController(
    createListLoader<CountRow<'level'>>('complaintcountbyescalation'),
  )
  readonly staffByCategory = this.addController(createListLoader<CountRow<'name'>>('staffcountbycategory'))
  readonly users = this.addController(createListLoader<{ last_login?: unknown }>('getNonLoginUsers'))
  readonly vmsSummary = this.addController(
    new LoadedRecord(
      () => DataService.getVMSRequest<ApiReply<StaffSummary>>(DataService.societyPath('getvisitAndstaffsummary')),
      ({ data }) => data,
      {},
    ),
  )
  /**
   * A reply from which no balance can be parsed becomes an empty object, so readers can access its
   * fields without a check.
   */
  readonly notifyDetails = this.addController(
    new LoadedRecord(loadSmsConfiguration, (reply): Partial<SmsBalance> => parseSmsBalance(reply) ?? {}),
  )
  readonly tenantExpiry = this.addController(new TenantExpiry(this.shell))

  /**
   * A user counts as logged in if `last_login` has any truthy value. Null, a missing field and an
   * empty text count as not logged in.
   */
  get loggedinUsers(): number {
    return this.users.value?.filter(({ last_login }) => last_login).length ?? 0
  }

  get nonloggedinUsers(): number {
    // Calculated as the remainder, so both counts add up to the length of the list. Before the
    // list is loaded, both are 0.
    return (this.users.value?.length ?? 0) - this.loggedinUsers
  }

  private get agingQuery(): Query {
    return { interval: this.comAgeIntval }
  }

  override start(): void {
    this.tenantExpiry.start()
    void this.getResultIfLatest('types', loadComplaintTypes())
    this.refresh()
  }

  /**
   * The requests are started together and not awaited. The tenancy reminder is left out, so a
   * refresh doesn't open it again.
   */
  refresh(): void {
    const { complaintAging, complaintEscalationCount, staffByCategory, users, vmsSummary, notifyDetails } = this
    const figures = [complaintAging, complaintEscalationCount, staffByCategory, users, vmsSummary, notifyDetails]
    for (const figure of [...this.complaints.map(({ list }) => list), ...figures]) void figure.load()
  }

  async getComplaintAging(interval: number): Promise<void> {
    // Must be set before the load, because the request takes its interval from this field. The
    // other figures don't depend on it and aren't loaded again.
    this.comAgeIntval = interval
    await this.complaintAging.load()
  }
}

import { get, maintenanceService } from '@/vantix/api/maintenanceService'
import type { ByUuid, Paging, Period } from '@/vantix/records/node'
import type { IssueBundle } from '../records/transaction'

type At = { warehouse_id: string }

export const IssueService = maintenanceService({
  getIssueOrders: get<IssueBundle[], At & Paging>('v3/issue'),
  /** Not paged. `to` is the day after the last. */
  getIssueBetweenDates: get<IssueBundle[], At & Period>('v3/issue/dates'),
  getIssueOrderByUuid: get<IssueBundle[], At & ByUuid>('v3/issue/uuid'),
  getIssueWithItemNodes: get<IssueBundle[], At>('v3/issue/lineItems'),
})

import { get, createMaintenanceService } from '@/vantix/api/createService'
import type { WithUuid, Paging, Period } from '@/vantix/records/node'
import type { IssueWithLines } from '../records/transaction'

type AtWarehouse = { warehouse_id: string }

export const IssueService = createMaintenanceService({
  getIssueOrders: get<IssueWithLines[], AtWarehouse & Paging>('v3/issue'),
  /** Returns all issues at once. `to` is the day after the last day of the period. */
  getIssueBetweenDates: get<IssueWithLines[], AtWarehouse & Period>('v3/issue/dates'),
  getIssueOrderByUuid: get<IssueWithLines[], AtWarehouse & WithUuid>('v3/issue/uuid'),
  getIssueWithItemNodes: get<IssueWithLines[], AtWarehouse>('v3/issue/lineItems'),
})

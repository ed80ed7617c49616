import { get, createMaintenanceService } from '@/vantix/api/createService'
import type { ByUuid, Paging, Period } from '@/vantix/records/node'
import type { IssueBundle } from '../records/transaction'

type AtWarehouse = { warehouse_id: string }

export const IssueService = createMaintenanceService({
  getIssueOrders: get<IssueBundle[], AtWarehouse & Paging>('v3/issue'),
  /** Returns all issues at once. `to` is the day after the last day of the period. */
  getIssueBetweenDates: get<IssueBundle[], AtWarehouse & Period>('v3/issue/dates'),
  getIssueOrderByUuid: get<IssueBundle[], AtWarehouse & ByUuid>('v3/issue/uuid'),
  getIssueWithItemNodes: get<IssueBundle[], AtWarehouse>('v3/issue/lineItems'),
})

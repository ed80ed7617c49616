import { get, createMaintenanceService, post, put } from '@/vantix/api/createService'
import type { Paging } from '@/vantix/records/node'
import type {
  PagedListRow,
  HistoryEntry,
  StatusListRow,
  NewDocument,
  Status,
  StoredHead,
  StoredLine,
} from '../records/document'

export const PurchaseRequestService = createMaintenanceService({
  createPurchaseRequest: post<StoredHead, NewDocument>('v3/purchase/request', 'uuid_as_site_id', 'created_by'),
  updatePurchaseRequest: put<StoredHead, StoredHead>('v3/purchase/request', 'updated_by'),
  updateLineItem: put<unknown, StoredLine>('v3/lineitem'),

  getAllPurchaseRequest: get<PagedListRow[], Paging>('v3/purchase/request', 'uuid_as_site_id'),
  getUserPurchaseRequest: get<PagedListRow[], Paging>('v3/purchase/request/user', 'uuid_as_site_id', 'user_id'),
  getApprovedPurchaseRequest: get<PagedListRow[], Paging>('v3/purchase/request/approved', 'uuid_as_site_id'),
  filterPrByStatus: get<StatusListRow[], { status: Status }>('v3/purchase/request/filter', 'uuid_as_site_id'),
  filterUserPrByStatus: get<StatusListRow[], { status: Status }>(
    'v3/purchase/request/filter/user',
    'uuid_as_site_id',
    'user_id',
  ),

  // The next two requests contain the site's number, not its uuid.
  updateRequestStatus: put<unknown, StoredHead>('v3/purchase/request/status', 'site_id', 'user_id'),
  addRequestComment: put<unknown, StoredHead>('v3/purchase/request/comment', 'site_id', 'user_id'),
  createPrHistory: post<unknown, HistoryEntry & { pr_uuid: string }>('v3/pr/history'),
})

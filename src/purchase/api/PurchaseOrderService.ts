import { get, createMaintenanceService, post, put } from '@/vantix/api/createService'
import type { Paging } from '@/vantix/records/node'
import type { PagedListRow, HistoryEntry, StatusListRow, Status, StoredHead } from '../records/document'
import type { NewOrder, ReleasedOrder } from '../records/order'

export const PurchaseOrderService = createMaintenanceService({
  createPurchaseOrder: post<StoredHead, NewOrder>('v3/purchase/order', 'uuid_as_site_id', 'created_by'),
  getAllPurchaseOrder: get<PagedListRow[], Paging>('v3/purchase/order', 'uuid_as_site_id'),
  filterPoByStatus: get<StatusListRow[], { status: Status }>('v3/purchase/order/filter', 'uuid_as_site_id'),
  getReleasedPo: get<ReleasedOrder[]>('v3/purchase/order/released', 'uuid_as_site_id'),

  // The next two requests contain the site's number, not its uuid.
  updateOrderStatus: put<unknown, StoredHead>('v3/purchase/order/status', 'site_id', 'user_id', 'created_by'),
  addOrderComment: put<unknown, StoredHead>('v3/purchase/order/comment', 'site_id', 'user_id', 'created_by'),
  createPoHistory: post<unknown, HistoryEntry & { po_uuid: string }>('v3/po/history'),
})

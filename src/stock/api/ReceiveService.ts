import { get, createMaintenanceService } from '@/vantix/api/createService'
import type { ByUuid, Paging, Period } from '@/vantix/records/node'
import type { ReceiptBundle } from '../records/transaction'

type AtWarehouse = { warehouse_id: string }

export const ReceiveService = createMaintenanceService({
  getReceiveOrders: get<ReceiptBundle[], AtWarehouse & Paging>('v3/receive'),
  /** Returns all receipts at once. `to` is the day after the last day of the period. */
  getReceiveBetweenDates: get<ReceiptBundle[], AtWarehouse & Period>('v3/receive/dates'),
  getReceiveOrderByUuid: get<ReceiptBundle[], AtWarehouse & ByUuid>('v3/receive/uuid', 'site_id'),
})

import { get, maintenanceService } from '@/vantix/api/maintenanceService'
import type { ByUuid, Paging, Period } from '@/vantix/records/node'
import type { ReceiptBundle } from '../records/transaction'

type At = { warehouse_id: string }

export const ReceiveService = maintenanceService({
  getReceiveOrders: get<ReceiptBundle[], At & Paging>('v3/receive'),
  /** Not paged. `to` is the day after the last. */
  getReceiveBetweenDates: get<ReceiptBundle[], At & Period>('v3/receive/dates'),
  getReceiveOrderByUuid: get<ReceiptBundle[], At & ByUuid>('v3/receive/uuid', 'site_id'),
})

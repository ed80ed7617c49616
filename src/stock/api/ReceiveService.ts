import { get, createMaintenanceService } from '@/vantix/api/createService'
import type { WithUuid, Paging, Period } from '@/vantix/records/node'
import type { ReceiptWithLines } from '../records/transaction'

type AtWarehouse = { warehouse_id: string }

export const ReceiveService = createMaintenanceService({
  getReceiveOrders: get<ReceiptWithLines[], AtWarehouse & Paging>('v3/receive'),
  /** Returns all receipts at once. `to` is the day after the last day of the period. */
  getReceiveBetweenDates: get<ReceiptWithLines[], AtWarehouse & Period>('v3/receive/dates'),
  getReceiveOrderByUuid: get<ReceiptWithLines[], AtWarehouse & WithUuid>('v3/receive/uuid', 'site_id'),
})

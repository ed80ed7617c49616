import { get, maintenanceService } from '@/vantix/api/maintenanceService'
import type { ReleasedOrder } from '../records/order'

export const PurchaseOrderService = maintenanceService({
  getReleasedPo: get<ReleasedOrder[]>('v3/purchase/order/released', 'uuid_as_site_id'),
})

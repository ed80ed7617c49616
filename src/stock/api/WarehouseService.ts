import { deleteCall, get, createMaintenanceService, post, put } from '@/vantix/api/createService'
import type { Draft } from '@/vantix/records/node'
import type { Warehouse } from '@/vantix/records/stock'

export const WarehouseService = createMaintenanceService({
  getAllWarehouseBySite: get<Warehouse[]>('v3/warehouse', 'uuid_as_site_id'),
  addWarehouse: post<Warehouse, Draft<Warehouse, 'Name'>>('v3/warehouse', 'created_by', 'uuid_as_site_id'),
  updateWarehouse: put<Warehouse, Warehouse>('v3/warehouse'),
  deleteWarehouse: deleteCall<unknown, Warehouse>('v3/warehouse'),
})

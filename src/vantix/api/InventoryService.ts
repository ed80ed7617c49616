import type { PPMNode } from '@/vantix/records/node'
import type { ItemSummary, Warehouse } from '@/vantix/records/stock'
import { get, createMaintenanceService, post } from './createService'

const defineAddCall = (path: string) => post<PPMNode, Partial<PPMNode>>(path, 'uuid_as_site_id', 'created_by')

export const InventoryService = createMaintenanceService({
  getAllWarehouses: get<Warehouse[]>('v3/warehouse/societyId', 'society_id'),
  getAllItemDisp: get<ItemSummary[]>('v3/item/all/display', 'site_id'),
  /** For an item with a `batch`. */
  addItem: defineAddCall('v3/item'),
  addItemNoBatch: defineAddCall('v3/itemnobatch'),
  getItemGroupBySite: get<PPMNode[]>('v3/item/group', 'uuid_as_site_id'),
  addItemGroupBySite: defineAddCall('v3/item/group'),
  items: get<PPMNode[]>('v3/item', 'uuid_as_site_id'),
})

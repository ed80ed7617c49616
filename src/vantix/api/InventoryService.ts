import type { PPMNode } from '@/vantix/records/node'
import type { ItemDisplay, Warehouse } from '@/vantix/records/stock'
import { get, maintenanceService } from './maintenanceService'

/** What the maintenance side reads of the site's stock. */
export const InventoryService = maintenanceService({
  getAllWarehouses: get<Warehouse[]>('v3/warehouse/societyId', 'society_id'),
  getAllItemDisp: get<ItemDisplay[]>('v3/item/all/display', 'site_id'),
  items: get<PPMNode[]>('v3/item', 'uuid_as_site_id'),
})

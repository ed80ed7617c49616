import type { PPMNode } from '@/vantix/records/node'
import type { ItemDisplay, Warehouse } from '@/vantix/records/stock'
import { get, maintenanceService, post } from './maintenanceService'

const add = (path: string) => post<PPMNode, Partial<PPMNode>>(path, 'uuid_as_site_id', 'created_by')

/** What the maintenance side needs of the site's stock. */
export const InventoryService = maintenanceService({
  getAllWarehouses: get<Warehouse[]>('v3/warehouse/societyId', 'society_id'),
  getAllItemDisp: get<ItemDisplay[]>('v3/item/all/display', 'site_id'),
  /** For a record with `batch`. */
  addItem: add('v3/item'),
  addItemNoBatch: add('v3/itemnobatch'),
  getItemGroupBySite: get<PPMNode[]>('v3/item/group', 'uuid_as_site_id'),
  addItemGroupBySite: add('v3/item/group'),
  items: get<PPMNode[]>('v3/item', 'uuid_as_site_id'),
})

import type { Routes } from '../core/route'
import type { Graph } from './graph'
import { bySiteId, list } from './handlers'
import { LAKEVIEW_UUID, siteUuidOf } from './sites'

const ITEMS = ['LED tube 20 W', 'Ball valve 25 mm', 'Engine oil 15W-40', 'V-belt B52', 'Chlorine tablets']

export function addStock(graph: Graph): void {
  graph.add('WAREHOUSE', LAKEVIEW_UUID, { Name: 'Main store', Address: 'Basement', Active: true })
  for (const Name of ITEMS) graph.add('ITEM', LAKEVIEW_UUID, { Name })
}

export const stockRoutes: Routes = {
  'GET ppm/v3/warehouse/societyId': list('WAREHOUSE', (query) => ({ site_uuid: siteUuidOf(query.society_id) })),
  'GET ppm/v3/item/all/display': list('ITEM', bySiteId, ({ _ID, Name }) => ({ _ID, n: Name })),
}

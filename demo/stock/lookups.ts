import { success, type Routes } from '../core/route'
import { bySiteUuid, byUuidAsSiteId, create, list, remove, update } from '../maintenance/handlers'
import { siteUuidOf } from '../maintenance/sites'
import { MOVEMENTS } from './ledger'

const INVENTORY = ['WAREHOUSE', 'ITEM', 'STOCK', 'BATCH', ...Object.keys(MOVEMENTS)]

export const stockLookupRoutes: Routes = {
  'GET ppm/v3/warehouse': list('WAREHOUSE', byUuidAsSiteId),
  'GET ppm/v3/warehouse/societyId': list('WAREHOUSE', (query) => ({ site_uuid: siteUuidOf(query.society_id) })),
  'POST ppm/v3/warehouse': create('WAREHOUSE', 'The warehouse has been added.'),
  'PUT ppm/v3/warehouse': update('WAREHOUSE', 'The warehouse has been updated.'),
  'DELETE ppm/v3/warehouse': remove('WAREHOUSE', 'The warehouse has been deleted.'),

  'GET ppm/v3/category/item': list('ITEM_CATEGORY', bySiteUuid),
  'POST ppm/v3/category/item': create('ITEM_CATEGORY', 'The category has been added.'),
  'GET ppm/v3/measuringunit': list('UNIT', byUuidAsSiteId),
  'POST ppm/v3/measuringunit': create('UNIT', 'The unit has been added.'),
  'GET ppm/v3/taxes': list('TAX', byUuidAsSiteId),
  'POST ppm/v3/tax': create('TAX', 'The tax has been added.'),
  'GET ppm/v3/reason': list('REASON', byUuidAsSiteId),
  'POST ppm/v3/reason': create('REASON', 'The reason has been added.'),

  'POST ppm/v3/resetinventory': ({ body, user }, { graph }) => {
    const own = (label: string) => graph.all(label, { site_uuid: siteUuidOf(user.societyId) })
    for (const sequence of own('SEQUENCE')) sequence.sequence = 0
    if (body.all) for (const node of INVENTORY.flatMap(own)) graph.remove(node)
    return success(undefined, body.all ? 'The inventory has been reset.' : 'The sequences have been reset.')
  },
}

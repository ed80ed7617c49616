import { success, type Routes } from '../core/route'
import { bySiteUuid, bySiteIdHoldingUuid, addNode, listNodes, deleteNode, updateNode } from '../maintenance/handlers'
import { getSiteUuid } from '../maintenance/sites'
import { MOVEMENTS } from './ledger'

const INVENTORY = ['WAREHOUSE', 'ITEM', 'STOCK', 'BATCH', ...Object.keys(MOVEMENTS)]

export const stockLookupRoutes: Routes = {
  'GET ppm/v3/warehouse': listNodes('WAREHOUSE', bySiteIdHoldingUuid),
  'GET ppm/v3/warehouse/societyId': listNodes('WAREHOUSE', (query) => ({ site_uuid: getSiteUuid(query.society_id) })),
  'POST ppm/v3/warehouse': addNode('WAREHOUSE', 'The warehouse has been added.'),
  'PUT ppm/v3/warehouse': updateNode('WAREHOUSE', 'The warehouse has been updated.'),
  'DELETE ppm/v3/warehouse': deleteNode('WAREHOUSE', 'The warehouse has been deleted.'),

  'GET ppm/v3/category/item': listNodes('ITEM_CATEGORY', bySiteUuid),
  'POST ppm/v3/category/item': addNode('ITEM_CATEGORY', 'The category has been added.'),
  'GET ppm/v3/measuringunit': listNodes('UNIT', bySiteIdHoldingUuid),
  'POST ppm/v3/measuringunit': addNode('UNIT', 'The unit has been added.'),
  'GET ppm/v3/taxes': listNodes('TAX', bySiteIdHoldingUuid),
  'POST ppm/v3/tax': addNode('TAX', 'The tax has been added.'),
  'GET ppm/v3/reason': listNodes('REASON', bySiteIdHoldingUuid),
  'POST ppm/v3/reason': addNode('REASON', 'The reason has been added.'),

  'POST ppm/v3/resetinventory': ({ body, user }, { graph }) => {
    const getSiteNodes = (label: string) => graph.findAll(label, { site_uuid: getSiteUuid(user.societyId) })
    for (const sequence of getSiteNodes('SEQUENCE')) sequence.sequence = 0
    if (body.all) for (const node of INVENTORY.flatMap(getSiteNodes)) graph.remove(node)
    return success(undefined, body.all ? 'The inventory has been reset.' : 'The sequences have been reset.')
  },
}

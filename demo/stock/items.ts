import { sumAmounts } from '@/common/format/money'
import { success, type Handler, type Routes } from '../core/route'
import type { Graph } from '../maintenance/graph'
import {
  bySiteId,
  bySiteIdHoldingUuid,
  withNode,
  addNode,
  listNodes,
  deleteNode,
  updateNode,
} from '../maintenance/handlers'
import { createStockReader } from './ledger'

/** The items of a site with their stock. With a warehouse: only its items, and only its stock. */
export function getItemEntries(graph: Graph, site_uuid: string | undefined, warehouse?: string) {
  const getStockRecords = createStockReader(graph)
  const getAsList = (label: string, uuid?: string) => [graph.get(label, uuid) ?? []].flat()
  const entries = graph.findAll('ITEM', { site_uuid }).map((item) => ({
    item,
    stock: getStockRecords(item.uuid).filter((record) => !warehouse || record.warehouse === warehouse),
    category: getAsList('ITEM_CATEGORY', item.Category),
    unit: getAsList('UNIT', item.Unit),
    tax: getAsList('TAX', item.Tax),
  }))
  return entries.filter(({ stock }) => !warehouse || stock.length)
}

export const getWarehouseEntries = (graph: Graph, warehouse: string) =>
  getItemEntries(graph, graph.get('WAREHOUSE', warehouse)?.site_uuid, warehouse)

const listWarehouseItems: Handler = ({ query }, { graph }) => success(getWarehouseEntries(graph, query.warehouse_id))

const addItem: Handler = ({ body: { inv = [], batch = [], ...values } }, { graph }) => {
  const item = graph.add('ITEM', values.site_id, values)
  for (const levels of inv) graph.add('STOCK', item.site_uuid, { ...levels, item_uuid: item.uuid })
  for (const one of batch) graph.add('BATCH', item.site_uuid, { ...one, item_uuid: item.uuid })
  return success(item, 'The item has been added.')
}

/**
 * The request contains the stock that the person saw. It becomes the current stock, even if there were movements
 * meanwhile. The initial stock is changed for this.
 */
const updateStockLevels = withNode('STOCK', (record, { body: { Stock, ...levels } }, { graph }) => {
  const currentStock = createStockReader(graph)(record.item_uuid).find(({ uuid }) => uuid === record.uuid)!.Stock
  const initialStock = sumAmounts([record['Initial Stock'], Stock ?? currentStock, -currentStock])
  return success(
    { ...graph.update(record, { ...levels, 'Initial Stock': initialStock }), Stock },
    'The stock levels have been updated.',
  )
})

export const itemRoutes: Routes = {
  'GET ppm/v3/item': listNodes('ITEM', bySiteIdHoldingUuid),
  'GET ppm/v3/item/all/display': listNodes('ITEM', bySiteId, ({ _ID, Name }) => ({ _ID, n: Name })),
  'GET ppm/v3/item/nodes/all/site': ({ query }, { graph }) => success(getItemEntries(graph, query.site_id)),
  'GET ppm/v3/all/item/nodes/warehouse': listWarehouseItems,
  'GET ppm/v3/item/warehouse': listWarehouseItems,
  'GET ppm/v3/item/stock/warehouse': ({ query }, { graph }) =>
    success(createStockReader(graph)(query.item_id).filter(({ warehouse }) => warehouse === query.warehouse_id)),
  'GET ppm/v3/item/node/count': listNodes('LINE_ITEM', ({ item_uuid }) => ({ item_uuid })),
  'GET ppm/v3/warehouse/item/uuid': ({ query }, { graph }) =>
    success(getWarehouseEntries(graph, query.warehouse_id).filter(({ item }) => item.uuid === query.item_uuid)),
  'POST ppm/v3/item': addItem,
  'POST ppm/v3/itemnobatch': addItem,
  'PUT ppm/v3/item': updateNode('ITEM', 'The item has been updated.'),
  'PUT ppm/v3/stock/uuid': updateStockLevels,
  'GET ppm/v3/item/group': listNodes('ITEM_GROUP', bySiteIdHoldingUuid),
  'POST ppm/v3/item/group': addNode('ITEM_GROUP', 'The group has been added.'),
  'DELETE ppm/v3/item': deleteNode('ITEM', 'The item has been deleted.'),
}

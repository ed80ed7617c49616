import { refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import type { Graph } from '../maintenance/graph'
import { RECORD_GONE, updateNode } from '../maintenance/handlers'
import { addMovement, MOVEMENTS, createStockReader, type MovementKind } from './ledger'

/** Returns the first line that takes more than its warehouse has in stock. */
function findLineAboveStock(graph: Graph, signs: Record<string, number>, lines: AnyRecord[]) {
  const getStockRecords = createStockReader(graph)
  const [sourceWarehouse] = Object.entries(signs).find(([, sign]) => sign < 0) ?? []
  const getStockOnHand = (line: AnyRecord) =>
    getStockRecords(line.item_uuid).find(({ warehouse }) => warehouse === sourceWarehouse)?.Stock ?? 0
  return sourceWarehouse && lines.find((line) => line.Quantity > getStockOnHand(line))
}

const saveMovement =
  (kind: MovementKind, message: string): Handler =>
  ({ body }, { graph }) => {
    const signs = MOVEMENTS[kind].getWarehouseSigns(body)
    const warehouses = Object.keys(signs).map((uuid) => graph.get('WAREHOUSE', uuid))
    if (warehouses.includes(undefined)) return RECORD_GONE
    const lineAboveStock = findLineAboveStock(graph, signs, body.line_items)
    if (lineAboveStock) return refusal(`There is not enough of ${lineAboveStock.Name} in stock.`)

    const { site_uuid } = warehouses[0]!
    for (const warehouse of Object.keys(signs)) {
      for (const { item_uuid } of body.line_items) {
        if (!graph.findAll('STOCK', { item_uuid, warehouse }).length)
          graph.add('STOCK', site_uuid, { item_uuid, warehouse })
      }
    }
    return success(addMovement(graph, kind, site_uuid, body), message)
  }

export const movementRoutes: Routes = {
  'POST ppm/v3/stock/receive': saveMovement('RECEIVE', 'The stock has been received.'),
  'POST ppm/v3/stock/issue': saveMovement('ISSUE', 'The stock has been issued.'),
  'POST ppm/v3/stock/return': saveMovement('RETURN', 'The stock has been returned.'),
  'POST ppm/v3/stock/transfer': saveMovement('TRANSFER', 'The stock has been transferred.'),
  'POST ppm/v3/stock/adjust/add': saveMovement('ADJUST', 'The stock has been adjusted.'),
  'POST ppm/v3/stock/adjust/reduce': saveMovement('ADJUST', 'The stock has been adjusted.'),
  'PUT ppm/v3/lineitem': updateNode('LINE_ITEM'),
}

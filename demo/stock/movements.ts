import { refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import type { Graph } from '../maintenance/graph'
import { RECORD_GONE, updateNode } from '../maintenance/handlers'
import { addMovement, MOVEMENTS, stockRecords, type Movement } from './ledger'

/** The first line that takes more than a warehouse has. */
function shortLine(graph: Graph, signs: Record<string, number>, lines: AnyRecord[]) {
  const stockOf = stockRecords(graph)
  const [from] = Object.entries(signs).find(([, sign]) => sign < 0) ?? []
  const held = (line: AnyRecord) => stockOf(line.item_uuid).find(({ warehouse }) => warehouse === from)?.Stock ?? 0
  return from && lines.find((line) => line.Quantity > held(line))
}

const move =
  (kind: Movement, message: string): Handler =>
  ({ body }, { graph }) => {
    const signs = MOVEMENTS[kind].moves(body)
    const places = Object.keys(signs).map((uuid) => graph.get('WAREHOUSE', uuid))
    if (places.includes(undefined)) return RECORD_GONE
    const short = shortLine(graph, signs, body.line_items)
    if (short) return refusal(`There is not enough of ${short.Name} in stock.`)

    const { site_uuid } = places[0]!
    for (const warehouse of Object.keys(signs)) {
      for (const { item_uuid } of body.line_items) {
        if (!graph.findAll('STOCK', { item_uuid, warehouse }).length)
          graph.add('STOCK', site_uuid, { item_uuid, warehouse })
      }
    }
    return success(addMovement(graph, kind, site_uuid, body), message)
  }

export const movementRoutes: Routes = {
  'POST ppm/v3/stock/receive': move('RECEIVE', 'The stock has been received.'),
  'POST ppm/v3/stock/issue': move('ISSUE', 'The stock has been issued.'),
  'POST ppm/v3/stock/return': move('RETURN', 'The stock has been returned.'),
  'POST ppm/v3/stock/transfer': move('TRANSFER', 'The stock has been transferred.'),
  'POST ppm/v3/stock/adjust/add': move('ADJUST', 'The stock has been adjusted.'),
  'POST ppm/v3/stock/adjust/reduce': move('ADJUST', 'The stock has been adjusted.'),
  'PUT ppm/v3/lineitem': updateNode('LINE_ITEM'),
}

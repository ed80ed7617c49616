import { csvFile, paged, success, type Call, type Handler, type Routes } from '../core/route'
import type { Graph, GraphNode } from '../maintenance/graph'
import { linesOf, MOVEMENTS, type Movement } from './ledger'
import { movementPage, movementsAsked } from './movementLists'

const withLines = (head: GraphNode, graph: Graph) => ({ ...head, line_items: linesOf(graph, head) })

function rowOf(kind: Movement, head: GraphNode, graph: Graph) {
  const item = linesOf(graph, head)
  if (kind === 'RECEIVE') return { receive: head, item, vendor: [graph.get('VENDOR', head.Vendor) ?? []].flat() }
  return kind === 'ISSUE' ? { issue: head, item } : withLines(head, graph)
}

const historyOf = (kind: Movement, { query }: Call, graph: Graph) =>
  movementsAsked(graph, kind, query)
    .filter((head) => linesOf(graph, head).some(({ item_uuid }) => item_uuid === query.item_id))
    .map((head) => rowOf(kind, head, graph))

const page =
  (kind: Movement): Handler =>
  (call, { graph }) =>
    paged(historyOf(kind, call, graph), call)

const whole =
  (kind: Movement): Handler =>
  (call, { graph }) =>
    success(historyOf(kind, call, graph))

const transactionReport: Handler = ({ query }, { graph }) => {
  const rowsOf = (kind: Movement) =>
    movementsAsked(graph, kind, { warehouse_id: query.warehouse, from: query.from.slice(0, 10), to: query.to }).flatMap(
      (head) =>
        linesOf(graph, head).map(({ Name, Quantity }) => ({
          Date: head.Date,
          Number: head[MOVEMENTS[kind].number],
          Name,
          Quantity,
        })),
    )
  return csvFile((Object.keys(MOVEMENTS) as Movement[]).flatMap(rowsOf))
}

export const itemHistoryRoutes: Routes = {
  'GET ppm/v3/item/issue': page('ISSUE'),
  'GET ppm/v3/item/issue/dates': whole('ISSUE'),
  'GET ppm/v3/item/receive': page('RECEIVE'),
  'GET ppm/v3/item/receive/dates': whole('RECEIVE'),
  'GET ppm/v3/item/transfer': page('TRANSFER'),
  'GET ppm/v3/item/transfer/dates': whole('TRANSFER'),
  'GET ppm/v3/item/adjustments': page('ADJUST'),
  'GET ppm/v3/item/filter/adjustments/date': page('ADJUST'),
  'GET ppm/v3/itemtransactionreport': transactionReport,

  'GET ppm/v3/stock/adjust/warehouse': movementPage('ADJUST', withLines),
  'GET ppm/v3/stock/adjust/filter/date': movementPage('ADJUST', withLines),
  'GET ppm/v3/stock/adjust/filter/reason': movementPage('ADJUST', withLines),
}

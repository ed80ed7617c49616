import { csvReply, pagedReply, success, type Call, type Handler, type Routes } from '../core/route'
import { groupBy } from '../core/sample'
import type { Graph, GraphNode } from '../maintenance/graph'
import { linesOf, MOVEMENTS, withLines, type Movement } from './ledger'
import { movementPage, movementsAsked } from './movementLists'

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
    pagedReply(historyOf(kind, call, graph), call)

const whole =
  (kind: Movement): Handler =>
  (call, { graph }) =>
    success(historyOf(kind, call, graph))

/** The lines that moved at a warehouse from the first day to the last, of the categories that are asked for. */
function transactions({ warehouse, from, to, categories }: Call['query'], graph: Graph) {
  const asked = { warehouse_id: warehouse, from: from.slice(0, 10), to: `${to.slice(0, 10)} 23:59:59` }
  const categoryOf = (line: GraphNode) => graph.get('ITEM_CATEGORY', graph.get('ITEM', line.item_uuid)?.Category)
  const typeOf = (kind: Movement, { source }: GraphNode) =>
    kind === 'TRANSFER' ? `TRANSFER-${source === warehouse ? 'OUT' : 'IN'}` : kind
  const rowsOf = (kind: Movement, head: GraphNode) =>
    linesOf(graph, head)
      .filter((line) => !categories || categories.includes(String(categoryOf(line)?._ID)))
      .map(({ Name, Quantity }) => ({
        ...{ Date: head.Date, Number: head[MOVEMENTS[kind].number] },
        ...{ Name, Quantity, Type: typeOf(kind, head) },
      }))
  const kinds = Object.keys(MOVEMENTS) as Movement[]
  return kinds.flatMap((kind) => movementsAsked(graph, kind, asked).flatMap((head) => rowsOf(kind, head)))
}

const transactionReport: Handler = ({ query }, { graph }) => csvReply(transactions(query, graph))

const transactionCounts: Handler = ({ query }, { graph }) => {
  const rows = transactions(query, graph)
  const byType = (some: typeof rows) =>
    Object.fromEntries(groupBy(some, ({ Type }) => Type).map(([type, own]) => [type, own.length]))
  const items = groupBy(rows, ({ Name }) => Name).map(([name, own]) => ({ name, s: byType(own) }))
  return { ...success(items), metadata: { summary: byType(rows) } }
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
  'GET ppm/v3/itemtransactionreport': (call, site) =>
    (call.query.view === 'export' ? transactionReport : transactionCounts)(call, site),

  'GET ppm/v3/stock/adjust/warehouse': movementPage('ADJUST', withLines),
  'GET ppm/v3/stock/adjust/filter/date': movementPage('ADJUST', withLines),
  'GET ppm/v3/stock/adjust/filter/reason': movementPage('ADJUST', withLines),
}

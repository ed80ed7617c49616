import { csvReply, pagedReply, success, type Call, type Handler, type Routes } from '../core/route'
import { groupBy } from '../core/sampleHelpers'
import type { Graph, GraphNode } from '../maintenance/graph'
import { getLines, MOVEMENTS, withLines, type MovementKind } from './ledger'
import { listMovements, findMovements } from './movementLists'

function toHistoryRow(kind: MovementKind, movement: GraphNode, graph: Graph) {
  const item = getLines(graph, movement)
  if (kind === 'RECEIVE')
    return { receive: movement, item, vendor: [graph.get('VENDOR', movement.Vendor) ?? []].flat() }
  return kind === 'ISSUE' ? { issue: movement, item } : withLines(movement, graph)
}

const getItemHistory = (kind: MovementKind, { query }: Call, graph: Graph) =>
  findMovements(graph, kind, query)
    .filter((movement) => getLines(graph, movement).some(({ item_uuid }) => item_uuid === query.item_id))
    .map((movement) => toHistoryRow(kind, movement, graph))

const listHistory =
  (kind: MovementKind): Handler =>
  (call, { graph }) =>
    pagedReply(getItemHistory(kind, call, graph), call)

const listWholeHistory =
  (kind: MovementKind): Handler =>
  (call, { graph }) =>
    success(getItemHistory(kind, call, graph))

/** The lines of a warehouse's movements in a period. The request can limit them to some categories. */
function getTransactions({ warehouse, from, to, categories }: Call['query'], graph: Graph) {
  const period = { warehouse_id: warehouse, from: from.slice(0, 10), to: `${to.slice(0, 10)} 23:59:59` }
  const getCategory = (line: GraphNode) => graph.get('ITEM_CATEGORY', graph.get('ITEM', line.item_uuid)?.Category)
  const getTransactionType = (kind: MovementKind, { source }: GraphNode) =>
    kind === 'TRANSFER' ? `TRANSFER-${source === warehouse ? 'OUT' : 'IN'}` : kind
  const toTransactionRows = (kind: MovementKind, movement: GraphNode) =>
    getLines(graph, movement)
      .filter((line) => !categories || categories.includes(String(getCategory(line)?._ID)))
      .map(({ Name, Quantity }) => ({
        ...{ Date: movement.Date, Number: movement[MOVEMENTS[kind].numberField] },
        ...{ Name, Quantity, Type: getTransactionType(kind, movement) },
      }))
  const kinds = Object.keys(MOVEMENTS) as MovementKind[]
  return kinds.flatMap((kind) =>
    findMovements(graph, kind, period).flatMap((movement) => toTransactionRows(kind, movement)),
  )
}

const exportTransactions: Handler = ({ query }, { graph }) => csvReply(getTransactions(query, graph))

const countTransactions: Handler = ({ query }, { graph }) => {
  const rows = getTransactions(query, graph)
  const countByType = (transactions: typeof rows) =>
    Object.fromEntries(groupBy(transactions, ({ Type }) => Type).map(([type, group]) => [type, group.length]))
  const items = groupBy(rows, ({ Name }) => Name).map(([name, group]) => ({ name, s: countByType(group) }))
  return { ...success(items), metadata: { summary: countByType(rows) } }
}

export const itemHistoryRoutes: Routes = {
  'GET ppm/v3/item/issue': listHistory('ISSUE'),
  'GET ppm/v3/item/issue/dates': listWholeHistory('ISSUE'),
  'GET ppm/v3/item/receive': listHistory('RECEIVE'),
  'GET ppm/v3/item/receive/dates': listWholeHistory('RECEIVE'),
  'GET ppm/v3/item/transfer': listHistory('TRANSFER'),
  'GET ppm/v3/item/transfer/dates': listWholeHistory('TRANSFER'),
  'GET ppm/v3/item/adjustments': listHistory('ADJUST'),
  'GET ppm/v3/item/filter/adjustments/date': listHistory('ADJUST'),
  'GET ppm/v3/itemtransactionreport': (call, site) =>
    (call.query.view === 'export' ? exportTransactions : countTransactions)(call, site),

  'GET ppm/v3/stock/adjust/warehouse': listMovements('ADJUST', withLines),
  'GET ppm/v3/stock/adjust/filter/date': listMovements('ADJUST', withLines),
  'GET ppm/v3/stock/adjust/filter/reason': listMovements('ADJUST', withLines),
}

import { pagedReply, type Call, type Handler } from '../core/route'
import type { Graph, GraphNode } from '../maintenance/graph'
import type { ToReplyRow } from '../maintenance/handlers'
import { MOVEMENTS, type MovementKind } from './ledger'

/** The movements from or to the query's warehouse, newest first. A period and a reason are optional. */
export function findMovements(graph: Graph, kind: MovementKind, query: Call['query']): GraphNode[] {
  const { warehouse_id, from, to, reason_id } = query
  return graph
    .findAll(kind, reason_id ? { Reason: reason_id } : {})
    .filter(
      (movement) =>
        warehouse_id in MOVEMENTS[kind].getWarehouseSigns(movement) &&
        (!from || (movement.Date >= from && movement.Date < to)),
    )
    .reverse()
}

export const listMovements =
  (kind: MovementKind, toRow: ToReplyRow): Handler =>
  (call, { graph }) =>
    pagedReply(
      findMovements(graph, kind, call.query).map((movement) => toRow(movement, graph)),
      call,
    )

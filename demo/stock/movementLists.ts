import { pagedReply, type Call, type Handler } from '../core/route'
import type { Graph, GraphNode } from '../maintenance/graph'
import type { ToReplyRow } from '../maintenance/handlers'
import { MOVEMENTS, type Movement } from './ledger'

/** Newest first: those that touch the query's warehouse, within its period and of its reason where it has them. */
export function movementsAsked(graph: Graph, kind: Movement, query: Call['query']): GraphNode[] {
  const { warehouse_id, from, to, reason_id } = query
  return graph
    .findAll(kind, reason_id ? { Reason: reason_id } : {})
    .filter((head) => warehouse_id in MOVEMENTS[kind].moves(head) && (!from || (head.Date >= from && head.Date < to)))
    .reverse()
}

export const movementPage =
  (kind: Movement, shape: ToReplyRow): Handler =>
  (call, { graph }) =>
    pagedReply(
      movementsAsked(graph, kind, call.query).map((head) => shape(head, graph)),
      call,
    )

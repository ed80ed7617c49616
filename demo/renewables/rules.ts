// The rules that contracts and compliance items have in common.
import { refusal, success, type Handler, type AnyRecord } from '../core/route'
import { dayFromToday } from '../core/sampleHelpers'
import type { Graph, GraphNode } from '../maintenance/graph'
import { bySiteId, withNode } from '../maintenance/handlers'

/** Today's status of a record with this due day. The lead time is in negative hours: '-1440' means 60 days. */
export function getStatusForDueDay(due: string, leadTime: unknown): string {
  if (due < dayFromToday()) return 'EXPIRED'
  return leadTime && due <= dayFromToday(-Number(leadTime) / 24) ? 'OPEN' : 'ACTIVE'
}

export const countStatuses =
  (label: string): Handler =>
  ({ query }, { graph }) => {
    const statuses = graph.findAll(label, bySiteId(query)).map(({ Status }) => Status)
    const countStatus = (Status: string) => String(statuses.filter((status) => status === Status).length)
    return success([...new Set(statuses)].map((Status) => ({ Status, count: countStatus(Status) })))
  }

/** If `getNewStatus` returns undefined, the record keeps its status, because people set it themselves. */
export const updateStatus = (
  label: string,
  getNewStatus: (node: GraphNode, graph: Graph) => string | undefined,
): Handler =>
  withNode(label, (node, _, { graph }) => {
    node.Status = getNewStatus(node, graph) ?? node.Status
    return success({ properties: node })
  })

export const PERIOD_REFUSAL = refusal('The period cannot end before it starts.')

export const endsBeforeStart = (record: AnyRecord, from: string, to: string) =>
  record[from] && record[to] && record[from] > record[to]

// What the service does alike for contracts and compliance items.
import { refusal, success, type Handler, type AnyRecord } from '../core/route'
import { dayFromToday } from '../core/sample'
import type { Graph, GraphNode } from '../maintenance/graph'
import { bySiteId, withNode } from '../maintenance/handlers'

/** The status on this day of what is due then. The lead time is in negative hours. */
export function statusFor(due: string, leadTime: unknown): string {
  if (due < dayFromToday()) return 'EXPIRED'
  return leadTime && due <= dayFromToday(-Number(leadTime) / 24) ? 'OPEN' : 'ACTIVE'
}

export const statusCounts =
  (label: string): Handler =>
  ({ query }, { graph }) => {
    const statuses = graph.findAll(label, bySiteId(query)).map(({ Status }) => Status)
    const countOf = (Status: string) => String(statuses.filter((other) => other === Status).length)
    return success([...new Set(statuses)].map((Status) => ({ Status, count: countOf(Status) })))
  }

/** `judge` answers nothing for a record whose status is its people's own. */
export const rejudge = (label: string, judge: (node: GraphNode, graph: Graph) => string | undefined): Handler =>
  withNode(label, (node, _, { graph }) => {
    node.Status = judge(node, graph) ?? node.Status
    return success({ properties: node })
  })

export const BACKWARDS = refusal('The period cannot end before it starts.')

export const isBackwards = (record: AnyRecord, from: string, to: string) =>
  record[from] && record[to] && record[from] > record[to]

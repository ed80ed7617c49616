// Nothing keeps the stock on hand: it is the initial stock plus what the movements' lines brought and took.
import { sumAmounts } from '@/common/format/money'
import type { AnyRecord } from '../core/route'
import type { Graph, GraphNode } from '../maintenance/graph'
import { nextNumber } from '../maintenance/sequences'

/** By label: the key of a movement's number, and which warehouses gain or lose what its lines name. */
export const MOVEMENTS = {
  RECEIVE: { number: 'Receive Code', moves: (head: AnyRecord) => ({ [head.warehouse_id]: 1 }) },
  ISSUE: { number: 'Issue Code', moves: (head: AnyRecord) => ({ [head.warehouse_id]: -1 }) },
  RETURN: { number: 'Sequence No', moves: (head: AnyRecord) => ({ [head.warehouse_id]: 1 }) },
  ADJUST: { number: 'Sequence No', moves: (head: AnyRecord) => ({ [head.warehouse_id]: head.type === 'add' ? 1 : -1 }) },
  TRANSFER: { number: 'Sequence No', moves: (head: AnyRecord) => ({ [head.source]: -1, [head.destination]: 1 }) },
}

export type Movement = keyof typeof MOVEMENTS

/** The lines of a movement, a request or an order. */
export const linesOf = (graph: Graph, head: GraphNode) => graph.getLinked(head, 'LINE_ITEM')

export const withLines = (head: GraphNode, graph: Graph) => ({ ...head, line_items: linesOf(graph, head) })

export function addDocument(graph: Graph, label: string, site_uuid: string, { line_items, ...values }: AnyRecord) {
  const head = graph.add(label, site_uuid, values)
  for (const line of line_items)
    graph.link(head, graph.add('LINE_ITEM', site_uuid, { ...line, created_at: head.created_at }))
  return head
}

export function addMovement(graph: Graph, kind: Movement, site_uuid: string, body: AnyRecord): GraphNode {
  const number = nextNumber(graph, site_uuid, `${kind}_STOCK`)
  return addDocument(graph, kind, site_uuid, { ...body, [MOVEMENTS[kind].number]: number })
}

/** Answers the stock records of an item as they stand now, by the item's uuid. Make it once for a reply. */
export function stockRecords(graph: Graph): (item_uuid: string) => GraphNode[] {
  const records = new Map<string, GraphNode[]>()
  for (const kept of graph.findAll('STOCK')) {
    records.set(kept.item_uuid, [
      ...(records.get(kept.item_uuid) ?? []),
      { ...kept, Stock: sumAmounts([kept['Initial Stock']]) },
    ])
  }
  for (const [kind, { moves }] of Object.entries(MOVEMENTS)) {
    for (const head of graph.findAll(kind)) {
      const signs: Record<string, number> = moves(head)
      for (const { item_uuid, Quantity } of linesOf(graph, head)) {
        for (const record of records.get(item_uuid) ?? []) {
          record.Stock = sumAmounts([record.Stock, (signs[record.warehouse] ?? 0) * Quantity])
        }
      }
    }
  }
  return (item_uuid) => records.get(item_uuid) ?? []
}

// The stock on hand is not stored. It is computed from the initial stock and the lines of all movements.
import { sumAmounts } from '@/common/format/money'
import type { AnyRecord } from '../core/route'
import type { Graph, GraphNode } from '../maintenance/graph'
import { takeNextNumber } from '../maintenance/sequences'

/** By kind: the field that contains the movement's number, and the warehouses whose stock rises (1) or falls (-1). */
export const MOVEMENTS = {
  RECEIVE: {
    numberField: 'Receive Code',
    getWarehouseSigns: (movement: AnyRecord) => ({ [movement.warehouse_id]: 1 }),
  },
  ISSUE: { numberField: 'Issue Code', getWarehouseSigns: (movement: AnyRecord) => ({ [movement.warehouse_id]: -1 }) },
  RETURN: { numberField: 'Sequence No', getWarehouseSigns: (movement: AnyRecord) => ({ [movement.warehouse_id]: 1 }) },
  ADJUST: {
    numberField: 'Sequence No',
    getWarehouseSigns: (movement: AnyRecord) => ({ [movement.warehouse_id]: movement.type === 'add' ? 1 : -1 }),
  },
  TRANSFER: {
    numberField: 'Sequence No',
    getWarehouseSigns: (movement: AnyRecord) => ({ [movement.source]: -1, [movement.destination]: 1 }),
  },
}

export type MovementKind = keyof typeof MOVEMENTS

/** The lines of a movement, a purchase request or a purchase order. */
export const getLines = (graph: Graph, document: GraphNode) => graph.getLinked(document, 'LINE_ITEM')

export const withLines = (document: GraphNode, graph: Graph) => ({ ...document, line_items: getLines(graph, document) })

export function addDocument(graph: Graph, label: string, site_uuid: string, { line_items, ...values }: AnyRecord) {
  const document = graph.add(label, site_uuid, values)
  for (const line of line_items)
    graph.link(document, graph.add('LINE_ITEM', site_uuid, { ...line, created_at: document.created_at }))
  return document
}

export function addMovement(graph: Graph, kind: MovementKind, site_uuid: string, body: AnyRecord): GraphNode {
  const number = takeNextNumber(graph, site_uuid, `${kind}_STOCK`)
  return addDocument(graph, kind, site_uuid, { ...body, [MOVEMENTS[kind].numberField]: number })
}

/**
 * Returns a function that finds the current stock of an item in each warehouse. Create it only once for a reply,
 * because it reads all movements.
 */
export function createStockReader(graph: Graph): (item_uuid: string) => GraphNode[] {
  const records = new Map<string, GraphNode[]>()
  for (const storedRecord of graph.findAll('STOCK')) {
    records.set(storedRecord.item_uuid, [
      ...(records.get(storedRecord.item_uuid) ?? []),
      { ...storedRecord, Stock: sumAmounts([storedRecord['Initial Stock']]) },
    ])
  }
  for (const [kind, { getWarehouseSigns }] of Object.entries(MOVEMENTS)) {
    for (const movement of graph.findAll(kind)) {
      const signs: Record<string, number> = getWarehouseSigns(movement)
      for (const { item_uuid, Quantity } of getLines(graph, movement)) {
        for (const record of records.get(item_uuid) ?? []) {
          record.Stock = sumAmounts([record.Stock, (signs[record.warehouse] ?? 0) * Quantity])
        }
      }
    }
  }
  return (item_uuid) => records.get(item_uuid) ?? []
}

// What the service does alike for requests and for orders.
import { pagedReply, success, type Call, type Handler, type AnyRecord, type Routes } from '../core/route'
import type { Graph, GraphNode } from '../maintenance/graph'
import { withNode, RECORD_GONE, type NodeFilter } from '../maintenance/handlers'
import { nextNumber } from '../maintenance/sequences'
import { addDocument, linesOf } from '../stock/ledger'

const KINDS = {
  request: { label: 'PURCHASE_REQUEST', short: 'pr' },
  order: { label: 'PURCHASE_ORDER', short: 'po' },
}

export type Kind = keyof typeof KINDS

export function addPurchase(graph: Graph, kind: Kind, site_uuid: string, { history, ...body }: AnyRecord): GraphNode {
  const { label } = KINDS[kind]
  const head = addDocument(graph, label, site_uuid, { ...body, 'Sequence No': nextNumber(graph, site_uuid, label) })
  for (const entry of history) addNote(graph, head, 'HISTORY', entry)
  return head
}

export const addNote = (graph: Graph, head: GraphNode, label: 'HISTORY' | 'COMMENT', values: AnyRecord) =>
  graph.link(head, graph.add(`PURCHASE_${label}`, head.site_uuid, values))

const requesterOf = ({ requested_user }: GraphNode) => requested_user && { user_id: Number(requested_user) }

const bundleOf = (kind: Kind, head: GraphNode, graph: Graph) => ({
  [kind]: head,
  vendor: graph.get('VENDOR', head.Vendor),
  requested_user: requesterOf(head),
  status: { Status: head.Status },
  items: linesOf(graph, head),
  history: graph.getLinked(head, 'PURCHASE_HISTORY').reverse(),
  comment: graph.getLinked(head, 'PURCHASE_COMMENT').reverse(),
})

export const vendorsOf = (head: GraphNode, graph: Graph) => [graph.get('VENDOR', head.Vendor) ?? []].flat()

/** Newest first. */
export const pageOf =
  (kind: Kind, scope: NodeFilter = () => ({})): Handler =>
  (call, { graph }) => {
    const heads = graph.findAll(KINDS[kind].label, { site_uuid: call.query.site_id, ...scope(call.query) }).reverse()
    return pagedReply(
      heads.map((head) => bundleOf(kind, head, graph)),
      call,
    )
  }

export function documentRoutes(kind: Kind): Routes {
  const { label, short } = KINDS[kind]
  const path = `ppm/v3/purchase/${kind}`
  const byStatus = ({ site_id, status }: Call['query']) => ({ site_uuid: site_id, Status: status })
  return {
    [`GET ${path}`]: pageOf(kind),
    [`GET ${path}/filter`]: ({ query }, { graph }) => {
      const matchOf = (head: GraphNode) => ({
        [kind]: head,
        vendor: vendorsOf(head, graph),
        employee: [requesterOf(head) || []].flat(),
      })
      return success(graph.findAll(label, byStatus(query)).reverse().map(matchOf))
    },
    [`POST ${path}`]: ({ body }, { graph }) =>
      success(addPurchase(graph, kind, body.site_id, body), `The purchase ${kind} has been created.`),
    [`PUT ${path}/status`]: withNode(label, (head, { body: { Status } }, { graph }) =>
      success(graph.update(head, { Status }), `The ${kind} has been ${Status.toLowerCase()}.`),
    ),
    [`PUT ${path}/comment`]: withNode(label, (head, { body }, { graph }) => {
      const { commented_by, Comment, Attachment: attachment, updated_at: created_at, Status = head.Status } = body
      // The document comes along, with the status that the writer saw.
      graph.update(head, { Status })
      addNote(graph, head, 'COMMENT', { commented_by, Comment, attachment, created_at })
      return success(head, 'The comment has been added.')
    }),
    [`POST ppm/v3/${short}/history`]: ({ body }, { graph }) => {
      const head = graph.get(label, body[`${short}_uuid`])
      return head ? success(addNote(graph, head, 'HISTORY', body)) : RECORD_GONE
    },
  }
}

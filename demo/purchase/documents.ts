// The routes that purchase requests and purchase orders have in common.
import { pagedReply, success, type Call, type Handler, type AnyRecord, type Routes } from '../core/route'
import type { Graph, GraphNode } from '../maintenance/graph'
import { withNode, RECORD_GONE, type NodeFilter } from '../maintenance/handlers'
import { takeNextNumber } from '../maintenance/sequences'
import { addDocument, getLines } from '../stock/ledger'

const DOCUMENT_KINDS = {
  request: { label: 'PURCHASE_REQUEST', abbreviation: 'pr' },
  order: { label: 'PURCHASE_ORDER', abbreviation: 'po' },
}

export type DocumentKind = keyof typeof DOCUMENT_KINDS

export function addPurchaseDocument(
  graph: Graph,
  kind: DocumentKind,
  site_uuid: string,
  { history, ...body }: AnyRecord,
): GraphNode {
  const { label } = DOCUMENT_KINDS[kind]
  const document = addDocument(graph, label, site_uuid, {
    ...body,
    'Sequence No': takeNextNumber(graph, site_uuid, label),
  })
  for (const entry of history) addNote(graph, document, 'HISTORY', entry)
  return document
}

export const addNote = (graph: Graph, document: GraphNode, label: 'HISTORY' | 'COMMENT', values: AnyRecord) =>
  graph.link(document, graph.add(`PURCHASE_${label}`, document.site_uuid, values))

const getRequester = ({ requested_user }: GraphNode) => requested_user && { user_id: Number(requested_user) }

const toDocumentDetails = (kind: DocumentKind, document: GraphNode, graph: Graph) => ({
  [kind]: document,
  vendor: graph.get('VENDOR', document.Vendor),
  requested_user: getRequester(document),
  status: { Status: document.Status },
  items: getLines(graph, document),
  history: graph.getLinked(document, 'PURCHASE_HISTORY').reverse(),
  comment: graph.getLinked(document, 'PURCHASE_COMMENT').reverse(),
})

export const getVendorAsList = (document: GraphNode, graph: Graph) =>
  [graph.get('VENDOR', document.Vendor) ?? []].flat()

/** Newest first. */
export const listDocuments =
  (kind: DocumentKind, getFilter: NodeFilter = () => ({})): Handler =>
  (call, { graph }) => {
    const documents = graph
      .findAll(DOCUMENT_KINDS[kind].label, { site_uuid: call.query.site_id, ...getFilter(call.query) })
      .reverse()
    return pagedReply(
      documents.map((document) => toDocumentDetails(kind, document, graph)),
      call,
    )
  }

export function createDocumentRoutes(kind: DocumentKind): Routes {
  const { label, abbreviation } = DOCUMENT_KINDS[kind]
  const path = `ppm/v3/purchase/${kind}`
  const byStatus = ({ site_id, status }: Call['query']) => ({ site_uuid: site_id, Status: status })
  return {
    [`GET ${path}`]: listDocuments(kind),
    [`GET ${path}/filter`]: ({ query }, { graph }) => {
      const toMatch = (document: GraphNode) => ({
        [kind]: document,
        vendor: getVendorAsList(document, graph),
        employee: [getRequester(document) || []].flat(),
      })
      return success(graph.findAll(label, byStatus(query)).reverse().map(toMatch))
    },
    [`POST ${path}`]: ({ body }, { graph }) =>
      success(addPurchaseDocument(graph, kind, body.site_id, body), `The purchase ${kind} has been created.`),
    [`PUT ${path}/status`]: withNode(label, (document, { body: { Status } }, { graph }) =>
      success(graph.update(document, { Status }), `The ${kind} has been ${Status.toLowerCase()}.`),
    ),
    [`PUT ${path}/comment`]: withNode(label, (document, { body }, { graph }) => {
      const { commented_by, Comment, Attachment: attachment, updated_at: created_at, Status = document.Status } = body
      // The request contains the whole document. Its status, as the person saw it, replaces the current one.
      graph.update(document, { Status })
      addNote(graph, document, 'COMMENT', { commented_by, Comment, attachment, created_at })
      return success(document, 'The comment has been added.')
    }),
    [`POST ppm/v3/${abbreviation}/history`]: ({ body }, { graph }) => {
      const document = graph.get(label, body[`${abbreviation}_uuid`])
      return document ? success(addNote(graph, document, 'HISTORY', body)) : RECORD_GONE
    },
  }
}

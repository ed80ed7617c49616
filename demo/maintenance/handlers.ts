// What most routes of the maintenance service do, by the kind of node.
import { refusal, success, type Call, type Handler, type Site } from '../core/route'
import type { Graph, GraphNode } from './graph'
import { getSiteUuid } from './sites'

/** Which nodes a read asks for. Each route takes the site in the one form that the service does. */
export type NodeFilter = (query: Call['query']) => Record<string, unknown>

export const bySiteId: NodeFilter = (query) => ({ site_uuid: getSiteUuid(query.site_id) })
export const bySiteUuid: NodeFilter = (query) => ({ site_uuid: query.site_uuid })
export const bySiteIdHoldingUuid: NodeFilter = (query) => ({ site_uuid: query.site_id })

/** Makes a reply's row of a node, such as a bundle with its neighbours. */
export type ToReplyRow = (node: GraphNode, graph: Graph) => unknown

const keepNode: ToReplyRow = (node) => node

export const RECORD_GONE = refusal('This record does not exist any more.')

export const listNodes =
  (label: string, getFilter: NodeFilter, toRow = keepNode): Handler =>
  ({ query }, { graph }) =>
    success(graph.findAll(label, getFilter(query)).map((node) => toRow(node, graph)))

/** The site's node whose uuid is in the query's `key`: a list of one, or an empty one. */
export const listNodeByUuid = (label: string, key: string, toRow = keepNode): Handler =>
  listNodes(label, (query) => ({ ...bySiteId(query), uuid: query[key] }), toRow)

export const addNode =
  (label: string, message?: string): Handler =>
  ({ body }, { graph }) =>
    success(graph.add(label, body.site_uuid ?? body.site_id, body), message)

/** A write to the node whose uuid is in the body's `key`. */
export const withNode =
  (label: string, handle: (node: GraphNode, call: Call, site: Site) => unknown, key = 'uuid'): Handler =>
  (call, site) => {
    const node = site.graph.get(label, call.body[key])
    return node ? handle(node, call, site) : RECORD_GONE
  }

export const updateNode = (label: string, message?: string): Handler =>
  withNode(label, (node, { body }, { graph }) => success(graph.update(node, body), message))

export const deleteNode = (label: string, message?: string): Handler =>
  withNode(label, (node, _, { graph }) => {
    graph.remove(node)
    return success({ uuid: node.uuid }, message)
  })

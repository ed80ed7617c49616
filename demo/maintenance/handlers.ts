// Creates the handlers for most routes of the maintenance service. A label is the kind of a node, such as 'ASSET'.
import { refusal, success, type Call, type Handler, type Site } from '../core/route'
import type { Graph, GraphNode } from './graph'
import { getSiteUuid } from './sites'

/** The values that the requested nodes must have. The routes name the site in different ways, as the service does. */
export type NodeFilter = (query: Call['query']) => Record<string, unknown>

export const bySiteId: NodeFilter = (query) => ({ site_uuid: getSiteUuid(query.site_id) })
export const bySiteUuid: NodeFilter = (query) => ({ site_uuid: query.site_uuid })
export const bySiteIdHoldingUuid: NodeFilter = (query) => ({ site_uuid: query.site_id })

/** Turns a node into a row of the reply, which often contains related nodes too. */
export type ToReplyRow = (node: GraphNode, graph: Graph) => unknown

const keepNode: ToReplyRow = (node) => node

export const RECORD_GONE = refusal('This record does not exist any more.')

export const listNodes =
  (label: string, getFilter: NodeFilter, toRow = keepNode): Handler =>
  ({ query }, { graph }) =>
    success(graph.findAll(label, getFilter(query)).map((node) => toRow(node, graph)))

/** Lists the site's node whose uuid is in the query's `key`. The list has one row or none. */
export const listNodeByUuid = (label: string, key: string, toRow = keepNode): Handler =>
  listNodes(label, (query) => ({ ...bySiteId(query), uuid: query[key] }), toRow)

export const addNode =
  (label: string, message?: string): Handler =>
  ({ body }, { graph }) =>
    success(graph.add(label, body.site_uuid ?? body.site_id, body), message)

/** Creates a handler for the node whose uuid is in the body's `key`. */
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

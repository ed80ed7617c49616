// What most routes of the maintenance service do, by the kind of node.
import { refusal, success, type Call, type Handler, type Site } from '../core/route'
import type { Graph, GraphNode } from './graph'
import { siteUuidOf } from './sites'

/** Which nodes a read asks for. Each route takes the site in the one form that the service does. */
export type Scope = (query: Call['query']) => Record<string, unknown>

export const bySiteId: Scope = (query) => ({ site_uuid: siteUuidOf(query.site_id) })
export const bySiteUuid: Scope = (query) => ({ site_uuid: query.site_uuid })
export const byUuidAsSiteId: Scope = (query) => ({ site_uuid: query.site_id })

/** Makes a reply's row of a node, such as a bundle with its neighbours. */
export type Shape = (node: GraphNode, graph: Graph) => unknown

const asItIs: Shape = (node) => node

export const GONE = refusal('This record does not exist any more.')

export const list =
  (label: string, scope: Scope, shape = asItIs): Handler =>
  ({ query }, { graph }) =>
    success(graph.all(label, scope(query)).map((node) => shape(node, graph)))

/** The site's node whose uuid is in the query's `key`: a list of one, or an empty one. */
export const one = (label: string, key: string, shape = asItIs): Handler =>
  list(label, (query) => ({ ...bySiteId(query), uuid: query[key] }), shape)

export const create =
  (label: string, message?: string): Handler =>
  ({ body }, { graph }) =>
    success(graph.add(label, body.site_uuid ?? body.site_id, body), message)

/** A write to the node whose uuid is in the body's `key`. */
export const change =
  (label: string, act: (node: GraphNode, call: Call, site: Site) => unknown, key = 'uuid'): Handler =>
  (call, site) => {
    const node = site.graph.get(label, call.body[key])
    return node ? act(node, call, site) : GONE
  }

export const update = (label: string, message?: string): Handler =>
  change(label, (node, { body }, { graph }) => success(graph.update(node, body), message))

export const remove = (label: string, message?: string): Handler =>
  change(label, (node, _, { graph }) => {
    graph.remove(node)
    return success({ uuid: node.uuid }, message)
  })

// The reads of stored receipts, issues and returns.
import { success, type Handler, type Routes } from '../core/route'
import type { ToReplyRow } from '../maintenance/handlers'
import { linesOf, withLines, type Movement } from './ledger'
import { movementPage, movementsAsked } from './movementLists'

/**
 * The vendor is sent as a list: one entry when the graph finds it, none otherwise, because the
 * fallback `[]` disappears in `flat`.
 */
const receipt: ToReplyRow = (receive, graph) => ({
  receive,
  vendor: [graph.get('VENDOR', receive.Vendor) ?? []].flat(),
  item: linesOf(graph, receive),
})

/**
 * The employee list carries the user id alone, and it is empty for an issue without a `user_id`.
 */
const issue: ToReplyRow = (head, graph) => ({
  issue: head,
  employee: head.user_id ? [{ user_id: head.user_id }] : [],
  item: linesOf(graph, head),
})

const unpaged =
  (kind: Movement, shape: ToReplyRow): Handler =>
  ({ query }, { graph }) => {
    // Without a uuid in the query, each uuid is compared with itself, so this filter drops
    // nothing. With one, the reply is still a list, empty if no movement matches.
    const heads = movementsAsked(graph, kind, query).filter(({ uuid }) => uuid === (query.uuid ?? uuid))
    return success(heads.map((head) => shape(head, graph)))
  }

const returns = movementPage('RETURN', withLines)

export const stockOrderRoutes: Routes = {
  'GET ppm/v3/receive': movementPage('RECEIVE', receipt),
  'GET ppm/v3/receive/dates': unpaged('RECEIVE', receipt),
  'GET ppm/v3/receive/uuid': unpaged('RECEIVE', receipt),

  'GET ppm/v3/issue': movementPage('ISSUE', issue),
  'GET ppm/v3/issue/dates': unpaged('ISSUE', issue),
  'GET ppm/v3/issue/uuid': unpaged('ISSUE', issue),
  'GET ppm/v3/issue/lineItems': unpaged('ISSUE', issue),

  'GET ppm/v3/stock/return/warehouse': returns,
  'GET ppm/v3/stock/return/filter/date': returns,
  'GET ppm/v3/stock/return/filter/reason': returns,
}

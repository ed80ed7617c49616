// Routes that read stored receipts, issues and returns.
import { success, type Handler, type Routes } from '../core/route'
import type { ToReplyRow } from '../maintenance/handlers'
import { getLines, withLines, type MovementKind } from './ledger'
import { listMovements, findMovements } from './movementLists'

/**
 * `flat` turns a missing vendor into an empty list and a found one into a list of one, so a reader
 * of the reply can treat both alike.
 */
const toReceiptRow: ToReplyRow = (receive, graph) => ({
  receive,
  vendor: [graph.get('VENDOR', receive.Vendor) ?? []].flat(),
  item: getLines(graph, receive),
})

/**
 * An issue can lack a `user_id`, and the employee list is then empty instead of holding an entry
 * with an undefined id.
 */
const toIssueRow: ToReplyRow = (movement, graph) => ({
  issue: movement,
  employee: movement.user_id ? [{ user_id: movement.user_id }] : [],
  item: getLines(graph, movement),
})

/**
 * The shape of a row is passed in, so receipts and issues share the search and differ only in
 * `toRow`.
 */
const listAllMovements =
  (kind: MovementKind, toRow: ToReplyRow): Handler =>
  ({ query }, { graph }) => {
    // The uuid narrows what `findMovements` has already selected from the query. If it is absent,
    // the comparison is true for each movement.
    const movements = findMovements(graph, kind, query).filter(({ uuid }) => uuid === (query.uuid ?? uuid))
    return success(movements.map((movement) => toRow(movement, graph)))
  }

/**
 * The three return paths share this one handler.
 */
const listReturns = listMovements('RETURN', withLines)

export const storedMovementRoutes: Routes = {
  'GET ppm/v3/receive': listMovements('RECEIVE', toReceiptRow),
  'GET ppm/v3/receive/dates': listAllMovements('RECEIVE', toReceiptRow),
  'GET ppm/v3/receive/uuid': listAllMovements('RECEIVE', toReceiptRow),

  'GET ppm/v3/issue': listMovements('ISSUE', toIssueRow),
  'GET ppm/v3/issue/dates': listAllMovements('ISSUE', toIssueRow),
  'GET ppm/v3/issue/uuid': listAllMovements('ISSUE', toIssueRow),
  'GET ppm/v3/issue/lineItems': listAllMovements('ISSUE', toIssueRow),

  'GET ppm/v3/stock/return/warehouse': listReturns,
  'GET ppm/v3/stock/return/filter/date': listReturns,
  'GET ppm/v3/stock/return/filter/reason': listReturns,
}

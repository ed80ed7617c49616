import type { Routes } from '../core/route'
import { bySiteIdHoldingUuid, listNodes, updateNode } from '../maintenance/handlers'
import { linesOf } from '../stock/ledger'
import { documentRoutes, pageOf, vendorsOf } from './documents'

export const purchaseRoutes: Routes = {
  ...documentRoutes('request'),
  'PUT ppm/v3/purchase/request': updateNode('PURCHASE_REQUEST'),
  'GET ppm/v3/purchase/request/user': pageOf('request', ({ user_id }) => ({ created_by: Number(user_id) })),
  'GET ppm/v3/purchase/request/approved': pageOf('request', () => ({ Status: 'APPROVED' })),

  ...documentRoutes('order'),
  'GET ppm/v3/purchase/order/released': listNodes(
    'PURCHASE_ORDER',
    (query) => ({ ...bySiteIdHoldingUuid(query), Status: 'RELEASED' }),
    (order, graph) => ({ order, vendor: vendorsOf(order, graph), items: linesOf(graph, order) }),
  ),
}

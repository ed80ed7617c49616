import type { Routes } from '../core/route'
import { bySiteIdHoldingUuid, listNodes, updateNode } from '../maintenance/handlers'
import { getLines } from '../stock/ledger'
import { createDocumentRoutes, listDocuments, getVendorAsList } from './documents'

export const purchaseRoutes: Routes = {
  ...createDocumentRoutes('request'),
  'PUT ppm/v3/purchase/request': updateNode('PURCHASE_REQUEST'),
  'GET ppm/v3/purchase/request/user': listDocuments('request', ({ user_id }) => ({ created_by: Number(user_id) })),
  'GET ppm/v3/purchase/request/approved': listDocuments('request', () => ({ Status: 'APPROVED' })),

  ...createDocumentRoutes('order'),
  'GET ppm/v3/purchase/order/released': listNodes(
    'PURCHASE_ORDER',
    (query) => ({ ...bySiteIdHoldingUuid(query), Status: 'RELEASED' }),
    (order, graph) => ({ order, vendor: getVendorAsList(order, graph), items: getLines(graph, order) }),
  ),
}

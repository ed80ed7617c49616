// The parts and purchase orders that belong to work orders, and the invoices of vendors.
import { refusal, success, type Handler, type Routes } from '../core/route'
import {
  bySiteId,
  bySiteUuid,
  withNode,
  addNode,
  listNodes,
  listNodeByUuid,
  deleteNode,
  updateNode,
  type ToReplyRow,
} from '../maintenance/handlers'

/** Lists the nodes whose `key` equals the query's `queryKey`, newest first. */
const listByKey =
  (label: string, key: string, toRow: ToReplyRow = (node) => node, queryKey = key): Handler =>
  ({ query }, { graph }) =>
    success(
      graph
        .findAll(label, { [key]: query[queryKey] })
        .reverse()
        .map((node) => toRow(node, graph)),
    )

const addPart = (parent: string, key: string) =>
  withNode(
    parent,
    ({ site_uuid }, { body }, { graph }) =>
      body.uuid
        ? success(graph.add('PART', site_uuid, { ...body, name: body.Name }), 'The part has been added.')
        : refusal('Please choose a part.'),
    key,
  )

const toInvoiceDetails: ToReplyRow = (invoice, graph) => ({
  invoice,
  v: graph.get('VENDOR', invoice.Vendor),
  po: graph.get('PURCHASE_ORDER', invoice.po_uuid),
  cby: invoice.created_by,
})

export const procurementRoutes: Routes = {
  'GET ppm/v3/parts': listNodes('ITEM', bySiteUuid, (item) => ({ ...item, price: item['Purchase Price'] })),
  'GET ppm/v3/wo/parts': listByKey('PART', 'wo_uuid'),
  'POST ppm/v3/wo/part': addPart('WORKORDER', 'wo_uuid'),
  'PUT ppm/v3/part': updateNode('PART', 'The part has been updated.'),
  'DELETE ppm/v3/part': deleteNode('PART', 'The part has been removed.'),

  'GET ppm/v3/po/wo': listByKey('PO', 'wo_uuid'),
  'POST ppm/v3/po': withNode(
    'WORKORDER',
    ({ site_uuid }, { body }, { graph }) => success(graph.add('PO', site_uuid, body), 'The order has been started.'),
    'wo_uuid',
  ),
  'PUT ppm/v3/po': updateNode('PO', 'The order has been updated.'),
  'DELETE ppm/v3/po': deleteNode('PO', 'The order has been deleted.'),
  'GET ppm/v3/po/parts': listByKey('PART', 'po_uuid'),
  'POST ppm/v3/po/item': addPart('PO', 'po_uuid'),

  'GET ppm/v3/invoice': listNodeByUuid('INVOICE', 'uuid', toInvoiceDetails),
  'POST ppm/v3/invoice': addNode('INVOICE', 'The invoice has been added.'),
  'PUT ppm/v3/invoice': updateNode('INVOICE', 'The invoice has been updated.'),
  'GET ppm/v3/invoices': listNodes('INVOICE', bySiteId, toInvoiceDetails),
  'GET ppm/v3/purchase/invoices': listByKey('INVOICE', 'po_uuid', toInvoiceDetails),
  'GET ppm/v3/vendor/invoices': listByKey('INVOICE', 'Vendor', toInvoiceDetails, 'vendor_uuid'),
  'GET ppm/v3/getpurchasewithstatuses': listNodes(
    'PURCHASE_ORDER',
    (query) => ({ ...bySiteId(query), Status: String(query.statuses) }),
    ({ uuid, Title }) => ({ uuid, name: Title }),
  ),
}

// The parts and purchase orders of work orders, and the vendors' invoices.
import { refusal, success, type Handler, type Routes } from '../core/route'
import { bySiteId, bySiteUuid, withNode, addNode, listNodes, listNodeByUuid, deleteNode, updateNode, type ToReplyRow } from '../maintenance/handlers'

/** Newest first, those whose `key` is the query's. */
const below =
  (label: string, key: string, shape: ToReplyRow = (node) => node, asked = key): Handler =>
  ({ query }, { graph }) =>
    success(
      graph
        .findAll(label, { [key]: query[asked] })
        .reverse()
        .map((node) => shape(node, graph)),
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

const bundle: ToReplyRow = (invoice, graph) => ({
  invoice,
  v: graph.get('VENDOR', invoice.Vendor),
  po: graph.get('PURCHASE_ORDER', invoice.po_uuid),
  cby: invoice.created_by,
})

export const procurementRoutes: Routes = {
  'GET ppm/v3/parts': listNodes('ITEM', bySiteUuid, (item) => ({ ...item, price: item['Purchase Price'] })),
  'GET ppm/v3/wo/parts': below('PART', 'wo_uuid'),
  'POST ppm/v3/wo/part': addPart('WORKORDER', 'wo_uuid'),
  'PUT ppm/v3/part': updateNode('PART', 'The part has been updated.'),
  'DELETE ppm/v3/part': deleteNode('PART', 'The part has been removed.'),

  'GET ppm/v3/po/wo': below('PO', 'wo_uuid'),
  'POST ppm/v3/po': withNode(
    'WORKORDER',
    ({ site_uuid }, { body }, { graph }) => success(graph.add('PO', site_uuid, body), 'The order has been started.'),
    'wo_uuid',
  ),
  'PUT ppm/v3/po': updateNode('PO', 'The order has been updated.'),
  'DELETE ppm/v3/po': deleteNode('PO', 'The order has been deleted.'),
  'GET ppm/v3/po/parts': below('PART', 'po_uuid'),
  'POST ppm/v3/po/item': addPart('PO', 'po_uuid'),

  'GET ppm/v3/invoice': listNodeByUuid('INVOICE', 'uuid', bundle),
  'POST ppm/v3/invoice': addNode('INVOICE', 'The invoice has been added.'),
  'PUT ppm/v3/invoice': updateNode('INVOICE', 'The invoice has been updated.'),
  'GET ppm/v3/invoices': listNodes('INVOICE', bySiteId, bundle),
  'GET ppm/v3/purchase/invoices': below('INVOICE', 'po_uuid', bundle),
  'GET ppm/v3/vendor/invoices': below('INVOICE', 'Vendor', bundle, 'vendor_uuid'),
  'GET ppm/v3/getpurchasewithstatuses': listNodes(
    'PURCHASE_ORDER',
    (query) => ({ ...bySiteId(query), Status: String(query.statuses) }),
    ({ uuid, Title }) => ({ uuid, name: Title }),
  ),
}

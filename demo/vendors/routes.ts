import { LIST_FORMATS } from '../core/crudHandlers'
import { success, type Routes } from '../core/route'
import { bySiteUuid, withNode, RECORD_GONE, deleteNode, updateNode } from '../maintenance/handlers'

const changeVendorLink = (action: 'link' | 'unlink', message: string) =>
  withNode('ASSET', (asset, { body }, { graph }) => {
    const vendor = graph.get('VENDOR', body.vendor_uuid)
    if (!vendor) return RECORD_GONE
    graph[action](asset, vendor)
    return success(vendor, message)
  })

export const vendorRoutes: Routes = {
  'GET ppm/v3/vendor': (call, { graph }) =>
    LIST_FORMATS.envelope(graph.findAll('VENDOR', bySiteUuid(call.query)).reverse(), call),
  'POST ppm/v3/vendor': ({ body: { site_id, asset_uuid, ...values } }, { graph }) => {
    const vendor = graph.add('VENDOR', values.site_uuid ?? site_id, values)
    const asset = graph.get('ASSET', asset_uuid)
    if (asset) graph.link(asset, vendor)
    return success(vendor, 'Vendor added.')
  },
  'PUT ppm/v3/vendor': updateNode('VENDOR', 'Vendor updated.'),
  'DELETE ppm/v3/vendor': deleteNode('VENDOR', 'Vendor deleted.'),

  'GET ppm/v3/vendor/asset': ({ query }, { graph }) =>
    success(graph.getLinked(graph.get('ASSET', query.asset_uuid), 'VENDOR')),
  'GET ppm/v3/asset/vendor': ({ query }, { graph }) =>
    success(graph.getLinked(graph.get('VENDOR', query.vendor_uuid), 'ASSET')),
  'POST ppm/v3/asset/associate/vendor': changeVendorLink('link', 'Vendor associated.'),
  'POST ppm/v3/vendor/dissociate/asset': changeVendorLink('unlink', 'Vendor dissociated.'),
}

import { pagedReply, refusal, success, type Handler, type Routes } from '../core/route'
import { toAssetRow, toDisplayRow, matchesNameOrNumber } from './assets'
import { bySiteId, withNode, RECORD_GONE } from './handlers'
import { getSiteUuid } from './sites'

const matchesFilter = (value: unknown, requiredValue?: string) => !requiredValue || value === requiredValue

/** Lists the assets without a parent, newest first. A deleted parent doesn't count. */
const listTopLevelAssets: Handler = (call, { graph }) => {
  const { name, category, location } = call.query
  const found = graph
    .findAll('ASSET', bySiteId(call.query))
    .filter((asset) => !graph.get('ASSET', asset.asset_uuid))
    .filter(
      (asset) =>
        matchesNameOrNumber(asset, name) &&
        matchesFilter(asset.Category, category) &&
        matchesFilter(asset.location, location),
    )
  const reply = pagedReply(found.reverse(), call)
  return { ...reply, data: reply.data!.map((asset) => toAssetRow(asset, graph)) }
}

/** Doesn't read the spreadsheet. If its name contains "error", it is refused; otherwise one asset is added. */
const importAssets: Handler = ({ body: { file }, headers }, { graph }) => {
  if (/error/i.test(file.name))
    return { ...refusal('The file could not be imported.'), data: ['Row 3: no name.', 'Row 7: unknown location.'] }
  const site = getSiteUuid(JSON.parse(headers['dwl-auth']!)['site-id'])!
  return success([{ data: graph.add('ASSET', site, { Name: 'Imported water meter' }) }], 'Assets imported.')
}

export const assetRegisterRoutes: Routes = {
  'GET ppm/v3/asset/parents': listTopLevelAssets,
  'GET ppm/v3/asset/search/display': ({ query }, { graph }) =>
    success(
      graph
        .findAll('ASSET', bySiteId(query))
        .filter((asset) => matchesNameOrNumber(asset, query.name) && matchesFilter(asset.Category, query.category_uuid))
        .map((asset) => toDisplayRow(asset, graph)),
    ),
  'POST ppm/v3/asset/import': importAssets,

  'POST ppm/v3/asset': ({ body: { vendor_uuid = [], ...values } }, { graph }) => {
    const asset = graph.add('ASSET', values.site_uuid, values)
    for (const vendor of graph.findAll('VENDOR')) if (vendor_uuid.includes(vendor.uuid)) graph.link(asset, vendor)
    return success(asset, 'Asset added.')
  },
  'POST ppm/v3/asset/child': withNode('ASSET', (child, { body: { asset_uuid } }, { graph }) =>
    success(graph.update(child, { asset_uuid }), 'Child asset added.'),
  ),
  'POST ppm/v3/asset/remove/child': withNode('ASSET', (_, { body }, { graph }) => {
    const child = graph.get('ASSET', body.asset_uuid)
    return child ? success(graph.update(child, { asset_uuid: null }), 'Child asset removed.') : RECORD_GONE
  }),
}

import { TOWERS } from '../accounts/people'
import { contains } from '../core/records'
import { success, type AnyRecord, type Routes } from '../core/route'
import { DAY, dayFromToday, timestamp } from '../core/sampleHelpers'
import { getSamplePhotoUrl } from '../files/routes'
import { type Graph, type GraphNode } from './graph'
import { bySiteId, bySiteIdHoldingUuid, withNode, listNodes, listNodeByUuid, type ToReplyRow } from './handlers'
import { POWER_BOOK, RUN_TIME_BOOK } from './logBooks'
import { LAKEVIEW_UUID } from './sites'

type AssetSample = [name: string, category: string, location: string, parent?: string]

const ASSETS: AssetSample[] = [
  ['Fire pump', 'Fire Safety', 'Pump room'],
  ['Fire pump motor', 'Fire Safety', 'Pump room', 'Fire pump'],
  ['Jockey pump', 'Fire Safety', 'Pump room', 'Fire pump'],
  ['Fire alarm panel', 'Fire Safety', 'Main gate'],
  ['Booster pump set', 'Pumps', 'Pump room'],
  ['Sump pump', 'Pumps', 'Basement'],
  ['Diesel generator', 'Power', 'Generator yard'],
  ['Generator engine', 'Power', 'Generator yard', 'Diesel generator'],
  ['Starter battery', 'Power', 'Generator yard', 'Generator engine'],
  ['Transformer', 'Power', 'Electrical room'],
  ['Main switchboard', 'Power', 'Electrical room'],
  ['Sewage treatment plant', 'Water Treatment', 'Treatment plant'],
  ['Air blower', 'Water Treatment', 'Treatment plant', 'Sewage treatment plant'],
  ['Water softener', 'Water Treatment', 'Pump room'],
  ['Pool filter', 'Water Treatment', 'Swimming pool'],
  ['Gym air conditioner', 'Air Conditioning', 'Clubhouse'],
  ['Boom barrier', 'Security', 'Main gate'],
  ['Camera recorder', 'Security', 'Main gate'],
  ...TOWERS.map((tower): AssetSample => [`Lift ${tower}`, 'Lifts', `Tower ${tower}`]),
  ...TOWERS.map((tower): AssetSample => [`Roof tank ${tower}`, 'Water Treatment', `Tower ${tower}`]),
]

/** Only some assets have custom fields. Together, they show every kind of input. */
const createAssetDetails = (): Record<string, AnyRecord> => ({
  'Fire pump': {
    Description: 'Feeds the hydrants and sprinklers of all four towers.',
    'Display Image': getSamplePhotoUrl('Fire pump'),
    Make: 'Aquaforce',
    'Serial No': 'AF-2280-4471',
    'Run Hours': 412,
    'Initial Cost': 385_000,
    'Warranty Date': dayFromToday(210),
    Condition: 'Good',
    Photos: [getSamplePhotoUrl('Name plate'), getSamplePhotoUrl('Control panel')],
    Manuals: '',
    _nfc_tag: '04a224b1c25e80',
  },
  'Diesel generator': {
    Description: '250 kVA. Carries the lifts, the pumps and the common lights.',
    'Display Image': getSamplePhotoUrl('Diesel generator'),
    Make: 'Voltara',
    'Run Hours': 1864,
    'Last Inspected': `${dayFromToday(-6)}T10:30`,
    'Service Email': 'service@voltara.example',
    'Under Contract': true,
    _log_forms: [POWER_BOOK, RUN_TIME_BOOK],
    _track_uptime: true,
    _track_uptime_hrs: 720,
  },
  'Lift A': { Description: 'Eight persons, eleven stops.', Make: 'Skyrise', Condition: 'Fair' },
  'Lift C': { _track_uptime: true, _track_uptime_hrs: 720 },
  'Air blower': { _track_uptime: true, _track_uptime_hrs: 720 },
})

export function addAssets(graph: Graph): void {
  const detailsByName = createAssetDetails()
  for (const [Name, category, location, parent] of ASSETS) {
    graph.add('ASSET', LAKEVIEW_UUID, {
      Name,
      Category: graph.getByName('CATEGORY', category).uuid,
      location: graph.getByName('LOCATION', location).uuid,
      asset_uuid: parent && graph.getByName('ASSET', parent).uuid,
      created_by: 1,
      created_at: timestamp(-380 * DAY),
      ...detailsByName[Name],
    })
  }
  for (const Name of ['Housekeeping', 'Pest control']) graph.add('SERVICE', LAKEVIEW_UUID, { Name })
}

export const matchesNameOrNumber = (asset: GraphNode, text?: string) =>
  contains(`${asset.Name} ${asset['Sequence No']}`, text)

export const toAssetRow: ToReplyRow = (asset, graph) => ({
  asset,
  location: graph.get('LOCATION', asset.location),
  category: graph.get('CATEGORY', asset.Category),
  _children: graph.findAll('ASSET', { asset_uuid: asset.uuid }),
})

export const toDisplayRow: ToReplyRow = (asset, graph) => ({
  _ID: asset._ID,
  uuid: asset.uuid,
  Name: asset.Name,
  seq: asset['Sequence No'],
  loc: graph.get('LOCATION', asset.location)?.Name,
  cat: graph.get('CATEGORY', asset.Category)?.Name,
  log: asset._log_forms?.length,
})

export const assetRoutes: Routes = {
  'GET ppm/v3/asset/all': listNodes('ASSET', bySiteIdHoldingUuid),
  'GET ppm/v3/asset/all/display': listNodes('ASSET', bySiteId, toDisplayRow),
  'GET ppm/v3/service/all/display': listNodes('SERVICE', bySiteId, toDisplayRow),
  'GET ppm/v3/asset/uuid1': listNodeByUuid('ASSET', 'asset_uuid'),
  'GET ppm/v3/asset/sequence': listNodes(
    'ASSET',
    (query) => ({ ...bySiteId(query), 'Sequence No': query.sequence }),
    toAssetRow,
  ),
  'GET ppm/v3/asset/child': listNodes('ASSET', ({ asset_uuid }) => ({ asset_uuid })),
  'GET ppm/v3/location/assets': listNodes(
    'ASSET',
    (query) => ({ ...bySiteIdHoldingUuid(query), location: query.uuid }),
    toAssetRow,
  ),
  'GET ppm/v3/asset/search': ({ query }, { graph }) => {
    const assets = graph.findAll('ASSET', bySiteId(query))
    return success(assets.filter((asset) => matchesNameOrNumber(asset, query.str)).slice(0, 50))
  },
  'GET ppm/v3/nfc': ({ query }, { graph }) =>
    success(
      ['ASSET', 'LOCATION'].flatMap((label) => graph.findAll(label, { ...bySiteId(query), _nfc_tag: query.tag })),
    ),
  'PUT ppm/v3/asset': withNode('ASSET', (asset, { body: { _fields, ...values } }, { graph }) =>
    success(graph.update(asset, values), values.flag_deleted ? 'Asset deleted.' : 'Asset updated.'),
  ),
}

import { TOWERS } from '../accounts/people'
import { success, type Handler, type Routes } from '../core/route'
import { DAY, timestamp } from '../core/sampleHelpers'
import type { Graph } from './graph'
import {
  bySiteIdHoldingUuid,
  addNode,
  listNodes,
  listNodeByUuid,
  deleteNode,
  updateNode,
  type ToReplyRow,
} from './handlers'
import { LAKEVIEW_UUID } from './sites'

const LOCATIONS: [name: string, address: string, parent?: string][] = [
  ...TOWERS.map((tower): [string, string] => [`Tower ${tower}`, `Block ${tower}, Lake Road`]),
  ['Basement', 'Below towers A and B'],
  ['Pump room', 'Basement, next to the east ramp', 'Basement'],
  ['Electrical room', 'Basement, behind parking bay 14', 'Basement'],
  ['Generator yard', 'Behind tower D'],
  ['Treatment plant', 'North boundary'],
  ['Clubhouse', 'By the lake'],
  ['Swimming pool', 'Clubhouse terrace', 'Clubhouse'],
  ['Main gate', 'Lake Road'],
]

export function addLocations(graph: Graph): void {
  for (const [Name, Address, parentName] of LOCATIONS) {
    const parent = parentName && graph.getByName('LOCATION', parentName).uuid
    graph.add('LOCATION', LAKEVIEW_UUID, { Name, Address, parent, created_by: 1, created_at: timestamp(-400 * DAY) })
  }
  graph.getByName('LOCATION', 'Pump room')._nfc_tag = '04b7c1d2e3f480'
}

const toLocationRow: ToReplyRow = (location, graph) => ({
  location,
  assets_count: graph.findAll('ASSET', { location: location.uuid }).length,
})

/** Lists the locations without a parent. A deleted parent doesn't count. */
const listTopLevelLocations: Handler = ({ query }, { graph }) => {
  const locations = graph.findAll('LOCATION', bySiteIdHoldingUuid(query))
  const rows = locations.filter(({ parent }) => !graph.get('LOCATION', parent))
  return success(rows.map((location) => toLocationRow(location, graph)))
}

export const locationRoutes: Routes = {
  'GET ppm/v3/location': listTopLevelLocations,
  'GET ppm/v3/location/all': listNodes('LOCATION', bySiteIdHoldingUuid),
  'GET ppm/v3/location/uuid': listNodeByUuid('LOCATION', 'uuid', toLocationRow),
  'POST ppm/v3/location': addNode('LOCATION', 'Location added.'),
  'PUT ppm/v3/location': updateNode('LOCATION', 'Location updated.'),
  'DELETE ppm/v3/location': deleteNode('LOCATION', 'Location deleted.'),
}

import { TOWERS } from '../accounts/people'
import { success, type Handler, type Routes } from '../core/route'
import { DAY, stamp } from '../core/sample'
import type { Graph } from './graph'
import { byUuidAsSiteId, create, list, one, remove, update, type Shape } from './handlers'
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
  for (const [Name, Address, within] of LOCATIONS) {
    const parent = within && graph.named('LOCATION', within).uuid
    graph.add('LOCATION', LAKEVIEW_UUID, { Name, Address, parent, created_by: 1, created_at: stamp(-400 * DAY) })
  }
  graph.named('LOCATION', 'Pump room')._nfc_tag = '04b7c1d2e3f480'
}

const locationRow: Shape = (location, graph) => ({
  location,
  assets_count: graph.all('ASSET', { location: location.uuid }).length,
})

/** Those that lie in no other location, or in one that is gone. */
const topLevel: Handler = ({ query }, { graph }) => {
  const locations = graph.all('LOCATION', byUuidAsSiteId(query))
  const rows = locations.filter(({ parent }) => !graph.get('LOCATION', parent))
  return success(rows.map((location) => locationRow(location, graph)))
}

export const locationRoutes: Routes = {
  'GET ppm/v3/location': topLevel,
  'GET ppm/v3/location/all': list('LOCATION', byUuidAsSiteId),
  'GET ppm/v3/location/uuid': one('LOCATION', 'uuid', locationRow),
  'POST ppm/v3/location': create('LOCATION', 'Location added.'),
  'PUT ppm/v3/location': update('LOCATION', 'Location updated.'),
  'DELETE ppm/v3/location': remove('LOCATION', 'Location deleted.'),
}

import { TOWERS } from '../accounts/people'
import type { AnyRecord } from '../core/route'
import type { Graph } from '../maintenance/graph'
import { LAKEVIEW_UUID } from '../maintenance/sites'

const createContact = (Email: string, person: string, Phone: string, Address: string) => ({
  Email,
  'Contact Person': person,
  Phone,
  Address,
})

// prettier-ignore
const VENDORS: [name: string, details: AnyRecord, assets: string[]][] = [
  ['Aquaforce Pumps', createContact('care@aquaforce.example', 'Nitin Rao', '9000000301', '14 Foundry Lane'), ['Fire pump', 'Booster pump set']],
  ['Voltara Power', createContact('service@voltara.example', 'Farah Khan', '9000000302', 'Plot 7, Industrial Area'), ['Diesel generator']],
  ['Skyrise Elevators', createContact('help@skyrise.example', 'Joseph Mathew', '9000000303', '2 Station Road'), TOWERS.map((tower) => `Lift ${tower}`)],
  ['Clearbrook Water Care', { Email: 'desk@clearbrook.example' }, ['Sewage treatment plant', 'Pool filter']],
  ['Gatewatch Systems', {}, ['Boom barrier', 'Camera recorder']],
]

export function addVendors(graph: Graph): void {
  for (const [Name, details, assets] of VENDORS) {
    const vendor = graph.add('VENDOR', LAKEVIEW_UUID, { Name, ...details })
    for (const asset of assets) graph.link(vendor, graph.getByName('ASSET', asset))
  }
}

import { DAY, dayFromToday, nthInCycle, timestamp, times } from '../core/sampleHelpers'
import { addProcurement } from '../procurement/samples'
import { addPurchases } from '../purchase/samplePurchases'
import { addContracts } from '../renewables/contracts'
import { addCompliances } from '../renewables/sampleCompliance'
import { addStock } from '../stock/sampleStock'
import { addVendors } from '../vendors/samples'
import { addAssets } from './assets'
import { addCategories } from './categories'
import { addEscalations } from './escalations'
import { Graph } from './graph'
import { addRules } from './instructionRules'
import { addInstructions } from './instructions'
import { addLifeCycles } from './lifeCycles'
import { addLocations } from './locations'
import { addPeople } from './people'
import { addPms } from './pms'
import { addStatuses, addWorkOrders } from './sampleWorkOrders'
import { CEDAR_UUID, LAKEVIEW_UUID } from './sites'

declare module '../core/route' {
  interface Site {
    graph: ReturnType<typeof createSampleGraph>
  }
}

/** The order matters, because each function finds the records of the earlier ones by name. */
export function createSampleGraph(): Graph {
  const graph = new Graph()
  addStatuses(graph, LAKEVIEW_UUID)
  addPeople(graph)
  addCategories(graph)
  addLocations(graph)
  addAssets(graph)
  addVendors(graph)
  addPms(graph)
  addEscalations(graph)
  addWorkOrders(graph)
  addCedarSite(graph)
  addInstructions(graph)
  addStock(graph)
  addPurchases(graph)
  addRules(graph)
  addContracts(graph)
  addCompliances(graph)
  addLifeCycles(graph)
  addProcurement(graph)
  return graph
}

/** The second site has few records, because it has only just started. */
function addCedarSite(graph: Graph): void {
  addStatuses(graph, CEDAR_UUID)
  const [open] = graph.findAll('STATUS', { site_uuid: CEDAR_UUID, Name: 'OPEN' })
  const location = graph.add('LOCATION', CEDAR_UUID, { Name: 'Plant deck', Address: 'Roof of block 1' }).uuid
  const chiller = graph.add('ASSET', CEDAR_UUID, { Name: 'Chiller', location })
  const commonFields = {
    Status: 'OPEN',
    status_uuid: open!.uuid,
    Type: 'PLANNED',
    Priority: 'Normal',
    breakdown: false,
  }
  for (const [n, Name] of ['Descale the chiller', 'Check the refrigerant', 'Clean the cooling tower'].entries()) {
    const orderFields = { Name, 'Due Date': dayFromToday(n), asset_uuid: chiller.uuid, Assigned: [21], created_by: 21 }
    graph.add('WORKORDER', CEDAR_UUID, { ...commonFields, ...orderFields, created_at: timestamp((n - 3) * DAY) })
  }
}

/** Copies the first site's own records until it has these numbers of them, to test whether screens stay fast. */
export function growSite(graph: Graph, { workOrders = 10_000, assets = 5000, pms = 2000 } = {}): void {
  const addCopies = (label: string, targetSize: number) => {
    const originals = graph.findAll(label, { site_uuid: LAKEVIEW_UUID })
    times(targetSize - originals.length, (n) => {
      const { _nfc_tag, _escalatables, ...properties } = nthInCycle(originals, n)
      graph.add(label, LAKEVIEW_UUID, {
        ...properties,
        Name: `${properties.Name} ${Math.floor(n / originals.length) + 2}`,
      })
    })
  }
  addCopies('ASSET', assets)
  addCopies('WORKORDER', workOrders)

  const schedules = graph.findAll('SCHEDULE')
  const originalPmCount = graph.findAll('PM').length
  addCopies('PM', pms)
  for (const [n, { uuid }] of graph.findAll('PM').slice(originalPmCount).entries())
    graph.add('SCHEDULE', LAKEVIEW_UUID, { ...nthInCycle(schedules, n), pm_uuid: uuid })
}

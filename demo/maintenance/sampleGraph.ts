import { DAY, dayFromToday, nthInCycle, timestamp, times } from '../core/sample'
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
    graph: ReturnType<typeof sampleGraph>
  }
}

/** Each area finds the records of those before it by name. */
export function sampleGraph(): Graph {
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
  addCedar(graph)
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

/** The second site has only just begun. */
function addCedar(graph: Graph): void {
  addStatuses(graph, CEDAR_UUID)
  const [open] = graph.findAll('STATUS', { site_uuid: CEDAR_UUID, Name: 'OPEN' })
  const location = graph.add('LOCATION', CEDAR_UUID, { Name: 'Plant deck', Address: 'Roof of block 1' }).uuid
  const chiller = graph.add('ASSET', CEDAR_UUID, { Name: 'Chiller', location })
  const job = { Status: 'OPEN', status_uuid: open!.uuid, Type: 'PLANNED', Priority: 'Normal', breakdown: false }
  for (const [n, Name] of ['Descale the chiller', 'Check the refrigerant', 'Clean the cooling tower'].entries()) {
    const own = { Name, 'Due Date': dayFromToday(n), asset_uuid: chiller.uuid, Assigned: [21], created_by: 21 }
    graph.add('WORKORDER', CEDAR_UUID, { ...job, ...own, created_at: timestamp((n - 3) * DAY) })
  }
}

/** Grows the first site to this size with copies of its own records, to see whether screens stay quick. */
export function growSite(graph: Graph, { workOrders = 10_000, assets = 5000, pms = 2000 } = {}): void {
  const grow = (label: string, size: number) => {
    const models = graph.findAll(label, { site_uuid: LAKEVIEW_UUID })
    times(size - models.length, (n) => {
      const { _nfc_tag, _escalatables, ...model } = nthInCycle(models, n)
      graph.add(label, LAKEVIEW_UUID, { ...model, Name: `${model.Name} ${Math.floor(n / models.length) + 2}` })
    })
  }
  grow('ASSET', assets)
  grow('WORKORDER', workOrders)

  const schedules = graph.findAll('SCHEDULE')
  const planned = graph.findAll('PM').length
  grow('PM', pms)
  for (const [n, { uuid }] of graph.findAll('PM').slice(planned).entries())
    graph.add('SCHEDULE', LAKEVIEW_UUID, { ...nthInCycle(schedules, n), pm_uuid: uuid })
}

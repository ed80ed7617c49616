import { success, type Routes } from '../core/route'
import { dateInMonth } from '../core/sampleHelpers'
import type { Graph, GraphNode } from './graph'
import { addNode, listNodes, updateNode } from './handlers'
import { LAKEVIEW_UUID } from './sites'

const SAMPLE_LIFE_CYCLES: [
  asset: string,
  cost: number | string,
  salvage: number,
  years: number,
  age: number,
  method: string,
][] = [
  ['Fire pump', 385_000, 25_000, 15, 38, 'straight'],
  ['Diesel generator', '1850000', 150_000, 12, 50, 'double'],
  ['Lift A', 2_400_000, 0, 20, 74, 'sum'],
]

export function addLifeCycles(graph: Graph): void {
  for (const [name, cost, salvage, Life, months, DepreciationMethod] of SAMPLE_LIFE_CYCLES) {
    const depreciation = JSON.stringify({
      'Purchase Cost': cost,
      'Installation Date': dateInMonth(-months),
      'Salvage Value': salvage,
      Life,
      'Maintenance per hr Cost': 450,
      DepreciationMethod,
    })
    graph.add('LIFECYCLE', LAKEVIEW_UUID, {
      asset_uuid: graph.getByName('ASSET', name).uuid,
      depreciation,
      created_by: 1,
    })
  }
}

const sumField = (orders: GraphNode[], key: string) => orders.reduce((sum, wo) => sum + Number(wo[key] ?? 0), 0)
const sumLoggedHours = (orders: GraphNode[]) => sumField(orders, 'Log Hour') + sumField(orders, 'Log Minute') / 60

export const lifeCycleRoutes: Routes = {
  'GET ppm/v3/asset/lifecycle': listNodes('LIFECYCLE', ({ asset_uuid }) => ({ asset_uuid })),
  'POST ppm/v3/asset/lifecycle': addNode('LIFECYCLE', 'Life cycle added.'),
  'PUT ppm/v3/asset/lifecycle': updateNode('LIFECYCLE', 'Life cycle updated.'),
  'GET ppm/v3/asset/lifecycle/wosummary': ({ query: { asset_uuid } }, { graph }) => {
    const all = graph.findAll('WORKORDER', { asset_uuid })
    const [orders, breakdowns] = [all.filter((wo) => !wo.breakdown), all.filter((wo) => wo.breakdown)]
    return success([
      {
        total_wos: orders.length,
        total_log_time: sumLoggedHours(orders),
        total_brks: breakdowns.length,
        brks_total_log_time: sumLoggedHours(breakdowns),
        bc: sumField(breakdowns, '_business_cost'),
        lc: String(sumField(breakdowns, '_labour_cost')),
      },
    ])
  },
}

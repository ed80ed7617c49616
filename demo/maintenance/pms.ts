import { success, type Routes } from '../core/route'
import { DAY, stamp } from '../core/sample'
import type { Graph } from './graph'
import { bySiteId, change, list, type Shape } from './handlers'
import { TECHNICIAN } from './people'
import { LAKEVIEW_UUID } from './sites'

/** The work orders of the same names are made from these. */
const PMS: [name: string, asset: string, category: string, schedule: string, cron: string][] = [
  ['Weekly check of the fire pump', 'Fire pump', 'Safety', 'Mondays', '0 9 * * 1'],
  ['Service the lift of tower A', 'Lift A', 'Mechanical', 'Monthly', '0 10 5 * *'],
  ['Test run of the generator', 'Diesel generator', 'Electrical', 'Saturdays', '0 8 * * 6'],
  ['Daily round of the treatment plant', 'Sewage treatment plant', 'Plumbing', 'Every morning', '0 7 * * *'],
  ['Backwash the pool filter', 'Pool filter', 'Plumbing', 'Twice a week', '0 6 * * 2,5'],
  ['Test the fire alarm', 'Fire alarm panel', 'Safety', 'Monthly', '0 11 1 * *'],
  ['Clean the roof tank of tower C', 'Roof tank C', 'Plumbing', 'Half-yearly', '0 10 15 1,7 *'],
  ['Test the transformer oil', 'Transformer', 'Electrical', 'Yearly', '0 9 1 3 *'],
]

export function addPms(graph: Graph): void {
  for (const [Name, asset, category, schedule, cron] of PMS) {
    const pm = graph.add('PM', LAKEVIEW_UUID, {
      Name,
      asset_uuid: graph.named('ASSET', asset).uuid,
      category_uuid: graph.named('PPM_CATEGORY', category).uuid,
      Assigned: [TECHNICIAN],
      created_by: 1,
      created_at: stamp(-300 * DAY),
    })
    graph.add('SCHEDULE', LAKEVIEW_UUID, { pm_uuid: pm.uuid, name: 'Schedule', Name: schedule, cron, active: true })
  }
}

const pmRow: Shape = (pm, graph) => ({
  pm,
  asset: graph.get('ASSET', pm.asset_uuid),
  category: graph.get('PPM_CATEGORY', pm.category_uuid),
  schedules: graph.all('SCHEDULE', { pm_uuid: pm.uuid }),
  count_wos: graph.all('WORKORDER', { pm_uuid: pm.uuid }).length,
})

const displayRow: Shape = (pm, graph) => {
  const asset = graph.get('ASSET', pm.asset_uuid)
  const loc = graph.get('LOCATION', asset?.location)?.Name
  return { ...pm, ass: asset?.Name, loc, cat: graph.get('PPM_CATEGORY', pm.category_uuid)?.Name }
}

const linking = (act: 'link' | 'unlink') =>
  change('PM', (pm, { body }, { graph }) =>
    success(graph[act](pm, graph.get('ESCALATION', body.escalation_uuid)!), 'PM updated.'),
  )

export const pmRoutes: Routes = {
  'GET ppm/v3/escalation/pm': ({ query }, { graph }) =>
    success(graph.linked(graph.get('ESCALATION', query.uuid), 'PM').map((pm) => pmRow(pm, graph))),
  'POST ppm/v3/pm/associate/escalation': linking('link'),
  'DELETE ppm/v3/pm/dissociate/escalation': linking('unlink'),
  'GET ppm/v3/pm/all': list('PM', bySiteId, displayRow),
  'GET ppm/v3/asset/pm': list('PM', (query) => ({ ...bySiteId(query), asset_uuid: query.asset_uuid }), pmRow),
}

import { contains } from '../core/records'
import { csvReply, pagedReply, success, type Handler, type Routes } from '../core/route'
import { DAY, timestamp } from '../core/sampleHelpers'
import type { Graph } from './graph'
import { bySiteId, withNode, addNode, listNodes, deleteNode, updateNode, type ToReplyRow } from './handlers'
import { TECHNICIAN_ID } from './people'
import { LAKEVIEW_UUID } from './sites'

/** The sample work orders with the same names belong to these PMs. */
const SAMPLE_PMS: [name: string, asset: string, category: string, schedule: string, cron: string][] = [
  ['Weekly check of the fire pump', 'Fire pump', 'Safety', 'Mondays', '0 9 * * 1'],
  ['Service the lift of tower A', 'Lift A', 'Mechanical', 'Monthly', '0 10 5 * *'],
  ['Test run of the generator', 'Diesel generator', 'Electrical', 'Saturdays', '0 8 * * 6'],
  ['Daily round of the treatment plant', 'Sewage treatment plant', 'Plumbing', 'Every morning', '0 7 * * *'],
  ['Backwash the pool filter', 'Pool filter', 'Plumbing', 'Twice a week', '0 6 * * 2,5'],
  ['Test the fire alarm', 'Fire alarm panel', 'Safety', 'Monthly', '0 11 1 * *'],
  ['Clean the roof tank of tower C', 'Roof tank C', 'Plumbing', 'Half-yearly', '0 10 15 1,7 *'],
  ['Test the transformer oil', 'Transformer', 'Electrical', 'Yearly', '0 9 1 3 *'],
  ['Read the switchboard meters', 'Main switchboard', 'Electrical', 'Weekdays', '0 8 * * 1,2,3,4,5'],
  ['Service the lift of tower B', 'Lift B', 'Mechanical', 'Monthly', '0 10 12 * *'],
  ['Flush the sump', 'Sump pump', 'Plumbing', 'Fortnightly', '0 14 1,15 * *'],
  ['Load test of the generator', 'Diesel generator', 'Electrical', 'Quarterly', '0 11 20 1,4,7,10 *'],
]

export function addPms(graph: Graph): void {
  for (const [Name, asset, category, schedule, cron] of SAMPLE_PMS) {
    const pm = graph.add('PM', LAKEVIEW_UUID, {
      Name,
      asset_uuid: graph.getByName('ASSET', asset).uuid,
      category_uuid: graph.getByName('PPM_CATEGORY', category).uuid,
      Assigned: [TECHNICIAN_ID],
      created_by: 1,
      created_at: timestamp(-300 * DAY),
    })
    graph.add('SCHEDULE', LAKEVIEW_UUID, { pm_uuid: pm.uuid, name: 'Schedule', Name: schedule, cron, active: true })
  }
  // Imported PMs can look like this: one has nothing but a name, and one a schedule that the picker can't show.
  graph.add('PM', LAKEVIEW_UUID, { Name: 'Inspect the lightning rods', Assigned: '', _log_forms: null })
  const imported = graph.add('PM', LAKEVIEW_UUID, { Name: 'Clear the storm drains', wo_restriction_time: '12' })
  graph.add('SCHEDULE', LAKEVIEW_UUID, { pm_uuid: imported.uuid, cron: '0 7 * 6-9 1', active: false })
}

const toPmRow: ToReplyRow = (pm, graph) => ({
  pm,
  asset: graph.get('ASSET', pm.asset_uuid),
  category: graph.get('PPM_CATEGORY', pm.category_uuid),
  schedules: graph.findAll('SCHEDULE', { pm_uuid: pm.uuid }),
  count_wos: graph.findAll('WORKORDER', { pm_uuid: pm.uuid }).length,
})

const toDisplayRow: ToReplyRow = (pm, graph) => {
  const asset = graph.get('ASSET', pm.asset_uuid)
  const loc = graph.get('LOCATION', asset?.location)?.Name
  return { ...pm, ass: asset?.Name, loc, cat: graph.get('PPM_CATEGORY', pm.category_uuid)?.Name }
}

const changeEscalationLink = (action: 'link' | 'unlink') =>
  withNode('PM', (pm, { body }, { graph }) =>
    success(graph[action](pm, graph.get('ESCALATION', body.escalation_uuid)!), 'PM updated.'),
  )

/** A schedule's frequency depends on whether its day of the month, its month and its weekday are set. */
const CRON_PATTERNS: Record<string, RegExp> = { Daily: / \* \* \*$/, Monthly: /[^*] \* \*$/, Yearly: /[^*] \*$/ }

const searchPms: Handler = (call, { graph }) => {
  const { name, asset_name, pm_category, frequency = '' } = call.query
  const cronPattern = CRON_PATTERNS[frequency]
  const scheduledPmUuids = new Set(
    graph.findAll('SCHEDULE').flatMap(({ cron, pm_uuid }) => (cronPattern?.test(cron) ? pm_uuid : [])),
  )
  const found = graph
    .findAll('PM', bySiteId(call.query))
    .filter(
      (pm) =>
        contains(pm.Name, name) &&
        contains(graph.get('ASSET', pm.asset_uuid)?.Name, asset_name) &&
        (!pm_category || pm.category_uuid === pm_category) &&
        (!cronPattern || scheduledPmUuids.has(pm.uuid)),
    )
  const page = pagedReply(found.reverse(), call)
  return { ...page, data: page.data.map((pm) => toPmRow(pm, graph)) }
}

export const pmRoutes: Routes = {
  'GET ppm/v3/pm': searchPms,
  'POST ppm/v3/pm': addNode('PM', 'PM added.'),
  'PUT ppm/v3/pm': updateNode('PM', 'PM updated.'),
  'DELETE ppm/v3/pm': deleteNode('PM', 'PM deleted.'),
  'GET ppm/v3/pm/asset': ({ query }, { graph }) =>
    success([graph.get('ASSET', graph.get('PM', query.pm_uuid)?.asset_uuid) ?? []].flat()),
  'POST ppm/v3/pm/asset': withNode('PM', (pm, { body: { asset_uuid } }, { graph }) =>
    success(graph.update(pm, { asset_uuid }), 'Asset linked.'),
  ),
  'POST ppm/v3/ppmcategory/assign/pm': withNode(
    'PM',
    (pm, { body: { category_uuid } }, { graph }) => success(graph.update(pm, { category_uuid }), 'Category changed.'),
    'pm_uuid',
  ),
  'GET ppm/v3/pmworkorderreport': ({ query: { uuid, from = '', to = '' } }, { graph }) =>
    csvReply(
      graph
        .findAll('WORKORDER', { pm_uuid: uuid })
        .filter(({ created_at }) => from <= created_at && created_at <= to)
        .map((wo) => ({ Number: wo['Sequence No'], Name: wo.Name, Status: wo.Status, Due: wo['Due Date'] })),
    ),
  'GET ppm/v3/escalation/pm': ({ query }, { graph }) =>
    success(graph.getLinked(graph.get('ESCALATION', query.uuid), 'PM').map((pm) => toPmRow(pm, graph))),
  'POST ppm/v3/pm/associate/escalation': changeEscalationLink('link'),
  'DELETE ppm/v3/pm/dissociate/escalation': changeEscalationLink('unlink'),
  'GET ppm/v3/pm/all': listNodes('PM', bySiteId, toDisplayRow),
  'GET ppm/v3/asset/pm': listNodes('PM', (query) => ({ ...bySiteId(query), asset_uuid: query.asset_uuid }), toPmRow),
}

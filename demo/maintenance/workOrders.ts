import { parseStoredList } from '@/vantix/records/node'
import { contains } from '../core/records'
import { pagedReply, refusal, success, type Call, type Handler, type Routes } from '../core/route'
import { dayFromToday } from '../core/sample'
import { escalationsOf } from './escalations'
import type { Graph, GraphNode } from './graph'
import { bySiteId, withNode, RECORD_GONE, listNodes, listNodeByUuid, deleteNode, updateNode, type ToReplyRow } from './handlers'
import { addInstruction } from './instructions'

type Test = (wo: GraphNode) => unknown

/** Each query key that narrows a list, with the test that it makes of its value. */
const FILTERS: Record<string, (value: string, graph: Graph) => Test> = {
  Status: (name) => (wo) => wo.Status === name,
  breakdown: (flag) => (wo) => String(wo.breakdown) === flag,
  seq_str: (part) => (wo) => contains(wo['Sequence No'], part),
  flag_delay: () => (wo) => wo.flag_delay,
  category_uuid: (uuid) => (wo) => wo.category_uuid === uuid,
  from: (time) => (wo) => wo.created_at >= time,
  from_date: (date) => (wo) => wo.created_at >= date,
  to: (time) => (wo) => wo.created_at <= time,
  asset_uuid: (uuid) => (wo) => wo.asset_uuid === uuid,
  location_uuid: (uuid, graph) => (wo) => graph.get('ASSET', wo.asset_uuid)?.location === uuid,
  team_uuid: (uuid, graph) => (wo) => parseStoredList(wo.AssignedTeam).includes(graph.get('TEAM', uuid)?._ID),
  user_id: (id) => (wo) => parseStoredList(wo.Assigned).includes(Number(id)),
}

/** Newest first. */
function matching(query: Call['query'], graph: Graph): GraphNode[] {
  const tests = Object.entries(query).flatMap(([key, value]) => FILTERS[key]?.(value, graph) ?? [])
  if (query.breakdown1) tests.push((wo) => [query.breakdown1, query.breakdown2].includes(String(wo.breakdown)))
  // One call names an asset and no site.
  const candidates = graph.findAll('WORKORDER', query.asset_uuid ? {} : bySiteId(query))
  return candidates.filter((wo) => tests.every((test) => test(wo))).reverse()
}

const page: Handler = (call, { graph }) => {
  const reply = pagedReply(matching(call.query, graph), call)
  const rows = reply.data!.map((wo) => ({
    wo,
    as: graph.get('ASSET', wo.asset_uuid),
    el: escalationsOf(wo, graph).map(({ e, el }) => ({ n: e.Name, c: el.length })),
  }))
  return { ...reply, data: rows }
}

const counts: Handler = ({ query }, { graph }) => {
  const byStatus = new Map<string, number>()
  for (const { Status } of matching(query, graph)) byStatus.set(Status, (byStatus.get(Status) ?? 0) + 1)
  return success([...byStatus].map(([Status, count]) => ({ Status, count })))
}

const bundle: ToReplyRow = (wo, graph) => ({
  wo,
  status: graph.get('STATUS', wo.status_uuid),
  pm: graph.get('PM', wo.pm_uuid),
  asset: graph.get('ASSET', wo.asset_uuid),
  category: graph.get('PPM_CATEGORY', wo.category_uuid),
  assigned: parseStoredList(wo.Assigned).flatMap((user_id) =>
    graph.findAll('EMPLOYEE', { user_id, site_uuid: wo.site_uuid }),
  ),
  parts: [],
  comments: [],
})

/** A work order may be completed from any status that is not closed; every other move must be in the table. */
function mayMove(wo: GraphNode, to: string, graph: Graph): boolean {
  const from = graph.get('STATUS', wo.status_uuid)
  return to === wo.Status || from?.Allowed.includes(to) || (to === 'COMPLETED' && from?.Type !== 'CLOSED')
}

/** The answers of the steps that are linked to a field of its asset. */
function trackAnswers(wo: GraphNode, graph: Graph): void {
  const asset = graph.get('ASSET', wo.asset_uuid)
  const answered = graph.findAll('INSTRUCTION', { ref_uuid: wo.uuid }).filter(({ data, result }) => data?.fld && result)
  if (asset) graph.update(asset, Object.fromEntries(answered.map(({ data, result }) => [data.fld.name, result])))
}

const save = withNode('WORKORDER', (wo, { body }, { graph }) => {
  if (!mayMove(wo, body.Status ?? wo.Status, graph))
    return refusal(`A work order cannot move from ${wo.Status} to ${body.Status}.`)
  if (body.Status === 'COMPLETED') trackAnswers(wo, graph)
  return success(graph.update(wo, body), 'Work order updated.')
})

/** A write that takes one key of its body into the work order whose uuid is in `uuidKey`. */
const set = (key: string, message: string, uuidKey?: string) =>
  withNode('WORKORDER', (wo, { body }, { graph }) => success(graph.update(wo, { [key]: body[key] }), message), uuidKey)

const add =
  (message: string): Handler =>
  ({ body: { user_id, team_uuid, ...wo } }, { graph }) => {
    const team = graph.get('TEAM', team_uuid)
    return success(graph.add('WORKORDER', wo.site_uuid, { ...wo, ...(team && { AssignedTeam: [team._ID] }) }), message)
  }

/** The body's `uuid` holds the PM's `_ID`. */
const addFromPm: Handler = ({ body }, { graph }) => {
  const [pm] = graph.findAll('PM', { _ID: body.uuid })
  if (!pm) return RECORD_GONE
  const { uuid: pm_uuid, site_uuid, created_at, updated_at, ...terms } = pm
  const wo = graph.add('WORKORDER', site_uuid, {
    ...structuredClone(terms),
    pm_uuid,
    Status: 'OPEN',
    status_uuid: graph.findAll('STATUS', { Name: 'OPEN', site_uuid })[0]?.uuid,
    'Due Date': dayFromToday(0),
    Type: 'PLANNED',
    breakdown: false,
    created_by: 'SYSTEM',
  })
  for (const { id, ...step } of graph.findAll('INSTRUCTION', { ref_uuid: pm_uuid })) {
    addInstruction(graph, wo, { ...step, ref_uuid: wo.uuid, ref_type: 'WO' })
  }
  const metadata = { post_processes_response: [{ data: { 'Sequence No': wo['Sequence No'] } }] }
  return success({ wo: { ...wo, metadata } }, 'Work order created.')
}

const activeBreakdowns: Handler = ({ query }, { graph }) => {
  const breakdowns = graph.findAll('WORKORDER', { asset_uuid: query.uuid, breakdown: true })
  return success([breakdowns.filter((wo) => graph.get('STATUS', wo.status_uuid)?.Type !== 'CLOSED').length])
}

export const workOrderRoutes: Routes = {
  'GET ppm/v3/status': listNodes('STATUS', bySiteId),
  'GET ppm/v3/workorder/filter': page,
  'GET ppm/v3/workorder/stats': counts,
  'GET ppm/v3/workorder/asset': page,
  'GET ppm/v3/workorder/location': page,
  'GET ppm/v3/workorder/team': page,
  'GET ppm/v3/workorder/assigned/asset': page,
  'GET ppm/v3/workorder/assigned/location': page,
  'GET ppm/v3/asset/activebreakdowncount': activeBreakdowns,

  'GET ppm/v4/workorder': listNodeByUuid('WORKORDER', 'uuid', bundle),
  'GET ppm/v3/workorder/sequence': listNodes('WORKORDER', (query) => ({
    ...bySiteId(query),
    'Sequence No': query.sequence,
  })),
  'GET ppm/v3/workorder/associated/asset': ({ query }, { graph }) =>
    success([graph.get('ASSET', graph.get('WORKORDER', query.wo_uuid)?.asset_uuid) ?? []].flat()),

  'POST ppm/v3/workorder': add('Work order added.'),
  'POST ppm/v3/breakdown': add('Breakdown added.'),
  'POST ppm/v3/action/createwofrompm': addFromPm,
  'PUT ppm/v3/workorder': save,
  'DELETE ppm/v3/workorder': deleteNode('WORKORDER', 'Work order deleted.'),
  'POST ppm/v3/workorder/assign': set('Assigned', 'Employee assigned.'),
  'POST ppm/v3/workorder/deassign': set('Assigned', 'Employee removed.'),
  'POST ppm/v3/workorder/assign/team': set('AssignedTeam', 'Team assigned.'),
  'POST ppm/v3/workorder/deassign/team': set('AssignedTeam', 'Team removed.'),
  'POST ppm/v3/ppmcategory/assign/wo': set('category_uuid', 'Category changed.', 'wo_uuid'),
  'PUT ppm/v3/workorder/associate/asset': updateNode('WORKORDER', 'Asset linked.'),
  'POST ppm/v3/workorder/dissociate/asset': withNode(
    'WORKORDER',
    (wo, _, { graph }) => success(graph.update(wo, { asset_uuid: null }), 'Work order detached.'),
    'workorder_uuid',
  ),
}

import { parseStoredList } from '@/vantix/records/node'
import { contains } from '../core/records'
import { pagedReply, refusal, success, type Call, type Handler, type Routes } from '../core/route'
import { dayFromToday } from '../core/sampleHelpers'
import { getEscalations } from './escalations'
import type { Graph, GraphNode } from './graph'
import {
  bySiteId,
  withNode,
  RECORD_GONE,
  listNodes,
  listNodeByUuid,
  deleteNode,
  updateNode,
  type ToReplyRow,
} from './handlers'
import { addInstruction } from './instructions'

type WorkOrderTest = (wo: GraphNode) => unknown

/** The query keys that filter a list. Each function creates the test for the key's value. */
const FILTERS: Record<string, (value: string, graph: Graph) => WorkOrderTest> = {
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
function findWorkOrders(query: Call['query'], graph: Graph): GraphNode[] {
  const tests = Object.entries(query).flatMap(([key, value]) => FILTERS[key]?.(value, graph) ?? [])
  if (query.breakdown1) tests.push((wo) => [query.breakdown1, query.breakdown2].includes(String(wo.breakdown)))
  // If the request names an asset, ignore the site, because one such request doesn't contain it.
  const candidates = graph.findAll('WORKORDER', query.asset_uuid ? {} : bySiteId(query))
  return candidates.filter((wo) => tests.every((test) => test(wo))).reverse()
}

const listWorkOrders: Handler = (call, { graph }) => {
  const reply = pagedReply(findWorkOrders(call.query, graph), call)
  const rows = reply.data!.map((wo) => ({
    wo,
    as: graph.get('ASSET', wo.asset_uuid),
    el: getEscalations(wo, graph).map(({ e, el }) => ({ n: e.Name, c: el.length })),
  }))
  return { ...reply, data: rows }
}

const countByStatus: Handler = ({ query }, { graph }) => {
  const statusCounts = new Map<string, number>()
  for (const { Status } of findWorkOrders(query, graph)) statusCounts.set(Status, (statusCounts.get(Status) ?? 0) + 1)
  return success([...statusCounts].map(([Status, count]) => ({ Status, count })))
}

const toWorkOrderDetails: ToReplyRow = (wo, graph) => ({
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

/** Any status that is not closed can change to COMPLETED. Other changes must be in the status's `Allowed` list. */
function canChangeStatus(wo: GraphNode, newStatus: string, graph: Graph): boolean {
  const currentStatus = graph.get('STATUS', wo.status_uuid)
  return (
    newStatus === wo.Status ||
    currentStatus?.Allowed.includes(newStatus) ||
    (newStatus === 'COMPLETED' && currentStatus?.Type !== 'CLOSED')
  )
}

/** Some steps are linked to a field of the asset. Their answers become the values of these fields. */
function copyAnswersToAsset(wo: GraphNode, graph: Graph): void {
  const asset = graph.get('ASSET', wo.asset_uuid)
  const answeredSteps = graph
    .findAll('INSTRUCTION', { ref_uuid: wo.uuid })
    .filter(({ data, result }) => data?.fld && result)
  if (asset) graph.update(asset, Object.fromEntries(answeredSteps.map(({ data, result }) => [data.fld.name, result])))
}

const updateWorkOrder = withNode('WORKORDER', (wo, { body }, { graph }) => {
  if (!canChangeStatus(wo, body.Status ?? wo.Status, graph))
    return refusal(`A work order cannot move from ${wo.Status} to ${body.Status}.`)
  if (body.Status === 'COMPLETED') copyAnswersToAsset(wo, graph)
  return success(graph.update(wo, body), 'Work order updated.')
})

/** Changes only the field `key`. The body contains the work order's uuid as `uuidKey`. */
const updateField = (key: string, message: string, uuidKey?: string) =>
  withNode('WORKORDER', (wo, { body }, { graph }) => success(graph.update(wo, { [key]: body[key] }), message), uuidKey)

const addWorkOrder =
  (message: string): Handler =>
  ({ body: { user_id, team_uuid, ...wo } }, { graph }) => {
    const team = graph.get('TEAM', team_uuid)
    return success(graph.add('WORKORDER', wo.site_uuid, { ...wo, ...(team && { AssignedTeam: [team._ID] }) }), message)
  }

/** In this request, `uuid` contains the PM's `_ID`. */
const addWorkOrderFromPm: Handler = ({ body }, { graph }) => {
  const [pm] = graph.findAll('PM', { _ID: body.uuid })
  if (!pm) return RECORD_GONE
  const { uuid: pm_uuid, site_uuid, created_at, updated_at, ...pmFields } = pm
  const wo = graph.add('WORKORDER', site_uuid, {
    ...structuredClone(pmFields),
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

const countActiveBreakdowns: Handler = ({ query }, { graph }) => {
  const breakdowns = graph.findAll('WORKORDER', { asset_uuid: query.uuid, breakdown: true })
  return success([breakdowns.filter((wo) => graph.get('STATUS', wo.status_uuid)?.Type !== 'CLOSED').length])
}

export const workOrderRoutes: Routes = {
  'GET ppm/v3/status': listNodes('STATUS', bySiteId),
  'GET ppm/v3/workorder/filter': listWorkOrders,
  'GET ppm/v3/workorder/stats': countByStatus,
  'GET ppm/v3/workorder/asset': listWorkOrders,
  'GET ppm/v3/workorder/location': listWorkOrders,
  'GET ppm/v3/workorder/team': listWorkOrders,
  'GET ppm/v3/workorder/assigned/asset': listWorkOrders,
  'GET ppm/v3/workorder/assigned/location': listWorkOrders,
  'GET ppm/v3/asset/activebreakdowncount': countActiveBreakdowns,

  'GET ppm/v4/workorder': listNodeByUuid('WORKORDER', 'uuid', toWorkOrderDetails),
  'GET ppm/v3/workorder/sequence': listNodes('WORKORDER', (query) => ({
    ...bySiteId(query),
    'Sequence No': query.sequence,
  })),
  'GET ppm/v3/workorder/associated/asset': ({ query }, { graph }) =>
    success([graph.get('ASSET', graph.get('WORKORDER', query.wo_uuid)?.asset_uuid) ?? []].flat()),

  'POST ppm/v3/workorder': addWorkOrder('Work order added.'),
  'POST ppm/v3/breakdown': addWorkOrder('Breakdown added.'),
  'POST ppm/v3/action/createwofrompm': addWorkOrderFromPm,
  'PUT ppm/v3/workorder': updateWorkOrder,
  'DELETE ppm/v3/workorder': deleteNode('WORKORDER', 'Work order deleted.'),
  'POST ppm/v3/workorder/assign': updateField('Assigned', 'Employee assigned.'),
  'POST ppm/v3/workorder/deassign': updateField('Assigned', 'Employee removed.'),
  'POST ppm/v3/workorder/assign/team': updateField('AssignedTeam', 'Team assigned.'),
  'POST ppm/v3/workorder/deassign/team': updateField('AssignedTeam', 'Team removed.'),
  'POST ppm/v3/ppmcategory/assign/wo': updateField('category_uuid', 'Category changed.', 'wo_uuid'),
  'PUT ppm/v3/workorder/associate/asset': updateNode('WORKORDER', 'Asset linked.'),
  'POST ppm/v3/workorder/dissociate/asset': withNode(
    'WORKORDER',
    (wo, _, { graph }) => success(graph.update(wo, { asset_uuid: null }), 'Work order detached.'),
    'workorder_uuid',
  ),
}

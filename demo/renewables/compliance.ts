import { applyFilters } from '../core/crudHandlers'
import { contains } from '../core/records'
import { csvReply, pagedReply, success, type Routes } from '../core/route'
import type { Graph, GraphNode } from '../maintenance/graph'
import {
  bySiteId,
  withNode,
  addNode,
  listNodes,
  listNodeByUuid,
  deleteNode,
  updateNode,
  type ToReplyRow,
} from '../maintenance/handlers'
import { PERIOD_REFUSAL, endsBeforeStart, updateStatus, countStatuses, getStatusForDueDay } from './rules'

const getAsset = (node: GraphNode, graph: Graph) => graph.get('ASSET', node.asset_uuid) ?? null
const getCategory = (node: GraphNode, graph: Graph) => graph.get('COMPLIANCE_CATEGORY', node.category_uuid) ?? null
const getChecklist = ({ uuid }: GraphNode, graph: Graph) =>
  graph.findAll('COMPLIANCE_ATTRIBUTE', { cmp_uuid: uuid })[0] ?? null
const getItems = (uuid: string, graph: Graph) => graph.findAll('COMPLIANCE', { master_compliance_uuid: uuid })

const toComplianceDetails: ToReplyRow = (compliance, graph) => ({
  compliance,
  asset: getAsset(compliance, graph),
  category: getCategory(compliance, graph),
  schedules: [],
  attribute: getChecklist(compliance, graph),
})

const toMasterRow: ToReplyRow = (mc, graph) => ({
  uuid: mc.uuid,
  Name: mc.Name,
  asset_name: getAsset(mc, graph)?.Name ?? null,
  category: getCategory(mc, graph)?.Name ?? null,
})

function getStatusToday(item: GraphNode, graph: Graph): string | undefined {
  if (['COMPLETED', 'CANCELLED'].includes(item.Status)) return undefined
  return getStatusForDueDay(
    item['Due Date'],
    graph.get('MASTER_COMPLIANCE', item.master_compliance_uuid)?._auto_status_open,
  )
}

const FILTERS = {
  Status: 'Status',
  parent_uuid: 'master_compliance_uuid',
  str: ({ Name }: GraphNode, text: string) => contains(Name, text),
}

export const complianceRoutes: Routes = {
  'GET ppm/v3/compliance': listNodeByUuid('COMPLIANCE', 'uuid', toComplianceDetails),
  'GET ppm/v3/compliance/stats': countStatuses('COMPLIANCE'),
  'GET ppm/v3/compliance/filter': (call, site) => {
    const { graph } = site
    const items = applyFilters(graph.findAll('COMPLIANCE', bySiteId(call.query)), FILTERS, call, site).reverse()
    return pagedReply(
      items.map((item) => ({ compliance: item, as: getAsset(item, graph), category: getCategory(item, graph) })),
      call,
    )
  },
  'POST ppm/v3/compliance': ({ body }, { graph }) =>
    endsBeforeStart(body, 'from_date', 'Due Date')
      ? PERIOD_REFUSAL
      : success(graph.add('COMPLIANCE', body.site_uuid, body), 'Compliance added.'),
  'PUT ppm/v3/compliance': updateNode('COMPLIANCE', 'Compliance updated.'),
  'DELETE ppm/v3/compliance': deleteNode('COMPLIANCE', 'Compliance deleted.'),
  'POST ppm/v3/action/complianceupdate': updateStatus('COMPLIANCE', getStatusToday),
  'POST ppm/v3/compliance/attribute': withNode(
    'COMPLIANCE',
    (item, { body }, { graph }) => {
      const storedChecklist = getChecklist(item, graph)
      return success(
        storedChecklist ? graph.update(storedChecklist, body) : graph.add('COMPLIANCE_ATTRIBUTE', item.site_uuid, body),
        'Attributes saved.',
      )
    },
    'cmp_uuid',
  ),

  'GET ppm/v3/mcs': listNodes('MASTER_COMPLIANCE', bySiteId, toMasterRow),
  'GET ppm/v3/mc': listNodeByUuid('MASTER_COMPLIANCE', 'uuid', (mc, graph) => ({ mc, a: getAsset(mc, graph) })),
  'GET ppm/v3/mc/current': ({ query }, { graph }) =>
    success(
      getItems(query.uuid, graph)
        .slice(-1)
        .map((c) => ({ c, a: getAsset(c, graph) })),
    ),
  'POST ppm/v3/mc': addNode('MASTER_COMPLIANCE', 'Master compliance added.'),
  'PUT ppm/v3/mc': updateNode('MASTER_COMPLIANCE', 'Master compliance updated.'),
  'DELETE ppm/v3/mc': deleteNode('MASTER_COMPLIANCE', 'Master compliance deleted.'),

  'GET main/getcustomreport': ({ query }, { graph }) => {
    const dueItems = graph
      .findAll('COMPLIANCE', bySiteId(query))
      .filter((item) => item['Due Date'] >= query.from && item['Due Date'] <= query.to)
    return csvReply(
      dueItems.map(({ Name, Status, 'Due Date': Due, Asset, Category }) => ({ Name, Status, Due, Asset, Category })),
    )
  },
}

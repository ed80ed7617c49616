import { applyFilters } from '../core/collection'
import { contains } from '../core/records'
import { csvReply, pagedReply, success, type Routes } from '../core/route'
import type { Graph, GraphNode } from '../maintenance/graph'
import { bySiteId, withNode, addNode, listNodes, listNodeByUuid, deleteNode, updateNode, type ToReplyRow } from '../maintenance/handlers'
import { BACKWARDS, isBackwards, rejudge, statusCounts, statusFor } from './rules'

const assetOf = (node: GraphNode, graph: Graph) => graph.get('ASSET', node.asset_uuid) ?? null
const categoryOf = (node: GraphNode, graph: Graph) => graph.get('COMPLIANCE_CATEGORY', node.category_uuid) ?? null
const checklistOf = ({ uuid }: GraphNode, graph: Graph) =>
  graph.findAll('COMPLIANCE_ATTRIBUTE', { cmp_uuid: uuid })[0] ?? null
const itemsOf = (uuid: string, graph: Graph) => graph.findAll('COMPLIANCE', { master_compliance_uuid: uuid })

const bundle: ToReplyRow = (compliance, graph) => ({
  compliance,
  asset: assetOf(compliance, graph),
  category: categoryOf(compliance, graph),
  schedules: [],
  attribute: checklistOf(compliance, graph),
})

const masterRow: ToReplyRow = (mc, graph) => ({
  uuid: mc.uuid,
  Name: mc.Name,
  asset_name: assetOf(mc, graph)?.Name ?? null,
  category: categoryOf(mc, graph)?.Name ?? null,
})

function judge(item: GraphNode, graph: Graph): string | undefined {
  if (['COMPLETED', 'CANCELLED'].includes(item.Status)) return undefined
  return statusFor(item['Due Date'], graph.get('MASTER_COMPLIANCE', item.master_compliance_uuid)?._auto_status_open)
}

const FILTERS = {
  Status: 'Status',
  parent_uuid: 'master_compliance_uuid',
  str: ({ Name }: GraphNode, text: string) => contains(Name, text),
}

export const complianceRoutes: Routes = {
  'GET ppm/v3/compliance': listNodeByUuid('COMPLIANCE', 'uuid', bundle),
  'GET ppm/v3/compliance/stats': statusCounts('COMPLIANCE'),
  'GET ppm/v3/compliance/filter': (call, site) => {
    const { graph } = site
    const items = applyFilters(graph.findAll('COMPLIANCE', bySiteId(call.query)), FILTERS, call, site).reverse()
    return pagedReply(
      items.map((item) => ({ compliance: item, as: assetOf(item, graph), category: categoryOf(item, graph) })),
      call,
    )
  },
  'POST ppm/v3/compliance': ({ body }, { graph }) =>
    isBackwards(body, 'from_date', 'Due Date')
      ? BACKWARDS
      : success(graph.add('COMPLIANCE', body.site_uuid, body), 'Compliance added.'),
  'PUT ppm/v3/compliance': updateNode('COMPLIANCE', 'Compliance updated.'),
  'DELETE ppm/v3/compliance': deleteNode('COMPLIANCE', 'Compliance deleted.'),
  'POST ppm/v3/action/complianceupdate': rejudge('COMPLIANCE', judge),
  'POST ppm/v3/compliance/attribute': withNode(
    'COMPLIANCE',
    (item, { body }, { graph }) => {
      const kept = checklistOf(item, graph)
      return success(
        kept ? graph.update(kept, body) : graph.add('COMPLIANCE_ATTRIBUTE', item.site_uuid, body),
        'Attributes saved.',
      )
    },
    'cmp_uuid',
  ),

  'GET ppm/v3/mcs': listNodes('MASTER_COMPLIANCE', bySiteId, masterRow),
  'GET ppm/v3/mc': listNodeByUuid('MASTER_COMPLIANCE', 'uuid', (mc, graph) => ({ mc, a: assetOf(mc, graph) })),
  'GET ppm/v3/mc/current': ({ query }, { graph }) =>
    success(
      itemsOf(query.uuid, graph)
        .slice(-1)
        .map((c) => ({ c, a: assetOf(c, graph) })),
    ),
  'POST ppm/v3/mc': addNode('MASTER_COMPLIANCE', 'Master compliance added.'),
  'PUT ppm/v3/mc': updateNode('MASTER_COMPLIANCE', 'Master compliance updated.'),
  'DELETE ppm/v3/mc': deleteNode('MASTER_COMPLIANCE', 'Master compliance deleted.'),

  'GET main/getcustomreport': ({ query }, { graph }) => {
    const due = graph
      .findAll('COMPLIANCE', bySiteId(query))
      .filter((item) => item['Due Date'] >= query.from && item['Due Date'] <= query.to)
    return csvReply(
      due.map(({ Name, Status, 'Due Date': Due, Asset, Category }) => ({ Name, Status, Due, Asset, Category })),
    )
  },
}

// Report templates, and downloads that are computed from the site's records.
import type { CustomReport, ReportComponent, Resource } from '@/vantix/records/report'
import { createCrudHandlers } from '../core/crudHandlers'
import { findById, isDayBetween } from '../core/records'
import { csvReply, refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { DAY, toLocalDay, timestamp } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import type { Graph, GraphNode } from '../maintenance/graph'
import { bySiteId } from '../maintenance/handlers'
import { getPowerReadings } from './meters'
import { getRuns } from './runs'

const createComponent = (
  type: string,
  disp_type: string,
  disp_description: string,
  keys: string[],
  option = {},
): ReportComponent => ({
  ...{ type, disp_type, disp_description, heading: disp_type },
  display_params: keys.map((key) => ({ key, name: key.replace('_', ' ') })),
  option: { resources: [], ...option },
})

const COMPONENTS = [
  createComponent('electricity', 'Electricity', 'Grid and DG consumption', ['consumption_grid', 'consumption_dg'], {
    meter_type: '0',
  }),
  createComponent('iot', 'Generator runs', 'Hours, units and fuel', ['Duration', 'Total Unit', 'Fuel'], {
    type: 'v1/readings',
  }),
  createComponent('wolist', 'Work orders', 'Raised and completed', ['raised', 'completed']),
  createComponent('wolist', 'Breakdowns', 'Raised and completed', ['raised', 'completed'], { breakdown: true }),
  createComponent('inventory', 'Inventory', 'Items received and issued', ['received', 'issued']),
  createComponent('manpower', 'Manpower', 'Attendance by category', ['present']),
  createComponent('complaint', 'Complaints', 'By category', ['open', 'closed']),
  { ...createComponent('weather', 'Weather', 'Temperature and rain', ['rain']), disabled: true },
]

const templates = perSite(({ graph }): CustomReport[] => {
  const createComponentWithResources = (index: number, label: string, names: string[], key?: string) => {
    const resources = names.map((name) => ({ name, resource_no: graph.getByName(label, name)._ID }))
    return { ...COMPONENTS[index]!, option: { ...COMPONENTS[index]!.option, key, resources } }
  }
  const data = [
    createComponentWithResources(0, 'ASSET', ['Diesel generator']),
    createComponentWithResources(1, 'ASSET', ['Diesel generator']),
    createComponentWithResources(2, 'PPM_CATEGORY', ['Electrical', 'Plumbing'], 'pm_categories'),
  ]
  const commonFields = { type: 'DSR', created_at: timestamp(-90 * DAY), updated_at: timestamp(-9 * DAY) }
  return [
    { id: 1, name: 'Morning report', description: 'Power and work orders, for the committee.', data, ...commonFields },
    { id: 2, name: 'Weekend report', description: null, data: null, ...commonFields },
  ]
})

const templateHandlers = createCrudHandlers(templates, {
  name: 'report',
  getRefusalReason: ({ name }) => !name?.trim() && 'The name is missing.',
  getComputedFields: ({ created_at }) => ({ created_at: created_at ?? timestamp(), updated_at: timestamp() }),
})

function isRelated(wo: GraphNode, _ID: number, graph: Graph): boolean {
  const asset = graph.get('ASSET', wo.asset_uuid)
  const related = [
    asset,
    graph.get('PPM_CATEGORY', wo.category_uuid),
    graph.get('CATEGORY', asset?.Category),
    graph.get('LOCATION', asset?.location),
  ]
  return related.some((node) => node?._ID === _ID)
}

/** Records with a `time` and a number for each column. There are none for stock, attendance and complaints. */
function getComponentRecords({ type, option }: ReportComponent, { resource_no }: Resource, site: Site): AnyRecord[] {
  if (type === 'electricity') return getPowerReadings(site, resource_no).map((row) => ({ ...row, time: row.date_time }))
  if (type === 'iot')
    return getRuns(site, resource_no).map((run) => ({ ...run, time: timestamp(run['Start Time'] - Date.now()) }))
  if (type !== 'wolist') return []
  return site.graph
    .findAll('WORKORDER', { breakdown: Boolean(option?.breakdown) })
    .filter((wo) => isRelated(wo, Number(resource_no), site.graph))
    .map(({ created_at, Status }) => ({ time: created_at, raised: 1, completed: Status === 'COMPLETED' }))
}

const exportReport: Handler = ({ query }, site) => {
  const template = findById(templates(site), query.id)
  if (!template) return refusal('There is no such report.')
  const createReportLines = (component: ReportComponent, resource: Resource) => {
    const records = getComponentRecords(component, resource, site).filter(({ time }) =>
      isDayBetween(time, query.from, query.to),
    )
    return (component.display_params ?? []).map(({ key, name, unit }) => {
      const total = records.reduce((sum, record) => sum + Number(record[key] || 0), 0)
      return { section: component.heading, resource: resource.name, figure: name, total, unit }
    })
  }
  return csvReply(
    (template.data ?? []).flatMap((component) =>
      (component.option?.resources ?? []).flatMap((resource) => createReportLines(component, resource)),
    ),
  )
}

const exportNodes =
  (label: string, keys: string[], matches: (node: GraphNode, query: AnyRecord) => unknown = () => true): Handler =>
  ({ query }, { graph }) => {
    const nodes = graph.findAll(label, bySiteId(query)).filter((node) => matches(node, query))
    return csvReply(
      nodes.map((node) => Object.fromEntries(['Sequence No', 'Name', ...keys].map((key) => [key, node[key]]))),
    )
  }

const WORK_ORDER_FIELDS = ['Status', 'Priority', 'Due Date']

export const siteReportRoutes: Routes = {
  'GET main/customreports': templateHandlers.list(),
  'POST main/customreport': templateHandlers.add,
  'PUT main/customreport': templateHandlers.update,
  'DELETE main/customreport': templateHandlers.remove,
  'GET main/getdsrcomponents': () => COMPONENTS,
  'GET main/getdsr': exportReport,
  'GET visitor/v1/society/:site/allstaffcategory': () =>
    success(['Security', 'Housekeeping', 'Gardening'].map((name, n) => ({ id: n + 1, name }))),
  'GET ppm/v3/asset/all/export': exportNodes('ASSET', ['Make', 'Description']),
  'GET ppm/v3/export/pm': exportNodes('PM', ['created_at']),
  'GET ppm/v3/workorder/export': exportNodes('WORKORDER', WORK_ORDER_FIELDS, (wo, query) =>
    isDayBetween(toLocalDay(wo.created_at), query.from, query.to),
  ),
  'GET ppm/v3/multiplepmworkorderreport': exportNodes(
    'WORKORDER',
    WORK_ORDER_FIELDS,
    (wo, query) =>
      wo.pm_uuid &&
      wo.category_uuid === query.category_uuid &&
      isDayBetween(toLocalDay(wo.created_at), query.from, query.to),
  ),
}

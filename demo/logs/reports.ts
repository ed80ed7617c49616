// Report templates, and the downloads that are computed from the site's own records.
import type { CustomReport, ReportComponent, Resource } from '@/vantix/records/report'
import { createCrudHandlers } from '../core/collection'
import { findById, isDayBetween } from '../core/records'
import { csvReply, refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { DAY, toLocalDay, timestamp } from '../core/sample'
import { perSite } from '../core/share'
import type { Graph, GraphNode } from '../maintenance/graph'
import { bySiteId } from '../maintenance/handlers'
import { powerReadingsOf } from './meters'
import { runsOf } from './runs'

const entry = (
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

const CATALOGUE = [
  entry('electricity', 'Electricity', 'Grid and DG consumption', ['consumption_grid', 'consumption_dg'], {
    meter_type: '0',
  }),
  entry('iot', 'Generator runs', 'Hours, units and fuel', ['Duration', 'Total Unit', 'Fuel'], { type: 'v1/readings' }),
  entry('wolist', 'Work orders', 'Raised and completed', ['raised', 'completed']),
  entry('wolist', 'Breakdowns', 'Raised and completed', ['raised', 'completed'], { breakdown: true }),
  entry('inventory', 'Inventory', 'Items received and issued', ['received', 'issued']),
  entry('manpower', 'Manpower', 'Attendance by category', ['present']),
  entry('complaint', 'Complaints', 'By category', ['open', 'closed']),
  { ...entry('weather', 'Weather', 'Temperature and rain', ['rain']), disabled: true },
]

const templates = perSite(({ graph }): CustomReport[] => {
  const on = (at: number, label: string, names: string[], key?: string) => {
    const resources = names.map((name) => ({ name, resource_no: graph.getByName(label, name)._ID }))
    return { ...CATALOGUE[at]!, option: { ...CATALOGUE[at]!.option, key, resources } }
  }
  const data = [
    on(0, 'ASSET', ['Diesel generator']),
    on(1, 'ASSET', ['Diesel generator']),
    on(2, 'PPM_CATEGORY', ['Electrical', 'Plumbing'], 'pm_categories'),
  ]
  const made = { type: 'DSR', created_at: timestamp(-90 * DAY), updated_at: timestamp(-9 * DAY) }
  return [
    { id: 1, name: 'Morning report', description: 'Power and work orders, for the committee.', data, ...made },
    { id: 2, name: 'Weekend report', description: null, data: null, ...made },
  ]
})

const register = createCrudHandlers(templates, {
  name: 'report',
  getRefusalReason: ({ name }) => !name?.trim() && 'The name is missing.',
  getComputedFields: ({ created_at }) => ({ created_at: created_at ?? timestamp(), updated_at: timestamp() }),
})

function isAbout(wo: GraphNode, _ID: number, graph: Graph): boolean {
  const asset = graph.get('ASSET', wo.asset_uuid)
  const related = [
    asset,
    graph.get('PPM_CATEGORY', wo.category_uuid),
    graph.get('CATEGORY', asset?.Category),
    graph.get('LOCATION', asset?.location),
  ]
  return related.some((node) => node?._ID === _ID)
}

/** Each with its `time` and a number for each column. Stock, attendance and complaints are not counted here. */
function recordsOf({ type, option }: ReportComponent, { resource_no }: Resource, site: Site): AnyRecord[] {
  if (type === 'electricity') return powerReadingsOf(site, resource_no).map((row) => ({ ...row, time: row.date_time }))
  if (type === 'iot')
    return runsOf(site, resource_no).map((run) => ({ ...run, time: timestamp(run['Start Time'] - Date.now()) }))
  if (type !== 'wolist') return []
  return site.graph
    .findAll('WORKORDER', { breakdown: Boolean(option?.breakdown) })
    .filter((wo) => isAbout(wo, Number(resource_no), site.graph))
    .map(({ created_at, Status }) => ({ time: created_at, raised: 1, completed: Status === 'COMPLETED' }))
}

const dsr: Handler = ({ query }, site) => {
  const template = findById(templates(site), query.id)
  if (!template) return refusal('There is no such report.')
  const lines = (component: ReportComponent, resource: Resource) => {
    const records = recordsOf(component, resource, site).filter(({ time }) => isDayBetween(time, query.from, query.to))
    return (component.display_params ?? []).map(({ key, name, unit }) => {
      const total = records.reduce((sum, record) => sum + Number(record[key] || 0), 0)
      return { section: component.heading, resource: resource.name, figure: name, total, unit }
    })
  }
  return csvReply(
    (template.data ?? []).flatMap((one) => (one.option?.resources ?? []).flatMap((resource) => lines(one, resource))),
  )
}

const sheet =
  (label: string, keys: string[], fits: (node: GraphNode, query: AnyRecord) => unknown = () => true): Handler =>
  ({ query }, { graph }) => {
    const nodes = graph.findAll(label, bySiteId(query)).filter((node) => fits(node, query))
    return csvReply(
      nodes.map((node) => Object.fromEntries(['Sequence No', 'Name', ...keys].map((key) => [key, node[key]]))),
    )
  }

const ORDER = ['Status', 'Priority', 'Due Date']

export const siteReportRoutes: Routes = {
  'GET main/customreports': register.list(),
  'POST main/customreport': register.add,
  'PUT main/customreport': register.update,
  'DELETE main/customreport': register.remove,
  'GET main/getdsrcomponents': () => CATALOGUE,
  'GET main/getdsr': dsr,
  'GET visitor/v1/society/:site/allstaffcategory': () =>
    success(['Security', 'Housekeeping', 'Gardening'].map((name, n) => ({ id: n + 1, name }))),
  'GET ppm/v3/asset/all/export': sheet('ASSET', ['Make', 'Description']),
  'GET ppm/v3/export/pm': sheet('PM', ['created_at']),
  'GET ppm/v3/workorder/export': sheet('WORKORDER', ORDER, (wo, query) =>
    isDayBetween(toLocalDay(wo.created_at), query.from, query.to),
  ),
  'GET ppm/v3/multiplepmworkorderreport': sheet(
    'WORKORDER',
    ORDER,
    (wo, query) =>
      wo.pm_uuid && wo.category_uuid === query.category_uuid && isDayBetween(toLocalDay(wo.created_at), query.from, query.to),
  ),
}

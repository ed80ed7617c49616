import { contains } from '../core/records'
import { pagedReply, success, type Call, type AnyRecord, type Routes } from '../core/route'
import { DAY, dayFromToday, timestamp } from '../core/sampleHelpers'
import { getSamplePhotoUrl } from '../files/routes'
import type { Graph, GraphNode } from '../maintenance/graph'
import { bySiteId, withNode, listNodeByUuid, deleteNode, type ToReplyRow } from '../maintenance/handlers'
import { LAKEVIEW_UUID } from '../maintenance/sites'
import { PERIOD_REFUSAL, endsBeforeStart, updateStatus, countStatuses, getStatusForDueDay } from './rules'

const COMPREHENSIVE = 'COMPREHENSIVE'
const AUTOMATIC_STATUS = { _auto_status: true, _auto_status_open: '-1440' }

type ContractSample = [
  name: string,
  daysLeft: number,
  type?: string,
  vendor?: string,
  asset?: string,
  details?: AnyRecord,
]

// prettier-ignore
const createSamples = (): ContractSample[] => [
  ['Generator service, last year', -125, COMPREHENSIVE, 'Voltara Power', 'Diesel generator'],
  ['Camera upkeep', -12, 'NON COMPREHENSIVE', 'Gatewatch Systems', 'Camera recorder', AUTOMATIC_STATUS],
  ['Garden sprinklers', -40, undefined, undefined, undefined, { Status: 'CANCELLED' }],
  ['Generator service', 240, COMPREHENSIVE, 'Voltara Power', 'Diesel generator', { ...AUTOMATIC_STATUS, 'Contract Value': '96000' }],
  ['Pool care', 150, 'NON COMPREHENSIVE', 'Clearbrook Water Care', 'Pool filter'],
  ['Fire pump overhaul', 3, 'SEMI COMPREHENSIVE', 'Aquaforce Pumps', 'Fire pump', AUTOMATIC_STATUS],
  ['Lift maintenance', 24, COMPREHENSIVE, 'Skyrise Elevators', 'Lift A', {
    ...AUTOMATIC_STATUS,
    Description: 'Monthly visits, and all parts but the ropes.',
    'Contract Value': 180_000,
    Documents: [getSamplePhotoUrl('Signed contract')],
    enable_alert: true,
    alert_emails: 'admin@demo.example',
  }],
]

export function addContracts(graph: Graph): void {
  for (const [Name, daysLeft, Type, Vendor, Asset, details] of createSamples()) {
    const category =
      Type && graph.getByName('CONTRACT_CATEGORY', Type === COMPREHENSIVE ? 'Comprehensive' : 'Labour only')
    graph.add('AMC', LAKEVIEW_UUID, {
      Name,
      Type,
      From: dayFromToday(daysLeft - 364),
      To: dayFromToday(daysLeft),
      Status: getStatusForDueDay(dayFromToday(daysLeft), details?._auto_status_open),
      ...(Vendor && { Vendor, vendor_uuid: graph.getByName('VENDOR', Vendor).uuid }),
      ...(Asset && { Asset, asset_uuid: graph.getByName('ASSET', Asset).uuid }),
      ...(category && { Category: category.Name, category_uuid: category.uuid }),
      created_by: 1,
      created_at: timestamp((daysLeft - 370) * DAY),
      ...details,
    })
  }
}

const toContractDetails: ToReplyRow = (amc, graph) => ({
  amc,
  asset: graph.get('ASSET', amc.asset_uuid) ?? null,
  vendor: graph.get('VENDOR', amc.vendor_uuid) ?? null,
  category: graph.get('CONTRACT_CATEGORY', amc.category_uuid) ?? null,
})

function findContractRows({ query }: Call, graph: Graph, matches: (amc: GraphNode) => boolean) {
  const contracts = graph.findAll('AMC', bySiteId(query)).filter(matches).reverse()
  return contracts.map((amc) => ({ amc, as: graph.get('ASSET', amc.asset_uuid) }))
}

export const contractRoutes: Routes = {
  'GET ppm/v3/amc': listNodeByUuid('AMC', 'uuid', toContractDetails),
  'GET ppm/v3/amc/stats': countStatuses('AMC'),
  'GET ppm/v3/amc/filter': (call, { graph }) =>
    pagedReply(
      findContractRows(call, graph, ({ Status }) => Status === call.query.status),
      call,
    ),
  'GET ppm/v3/amc/filter/str': (call, { graph }) =>
    pagedReply(
      findContractRows(call, graph, ({ Name }) => contains(Name, call.query.str)),
      call,
    ),
  'GET ppm/v3/amc/filter/calender': (call, { graph }) =>
    success(findContractRows(call, graph, ({ From, To }) => From <= call.query.to && To >= call.query.from)),

  'POST ppm/v3/amc': ({ body }, { graph }) =>
    endsBeforeStart(body, 'From', 'To')
      ? PERIOD_REFUSAL
      : success(graph.add('AMC', body.site_uuid, body), 'AMC added.'),
  'PUT ppm/v3/amc': withNode('AMC', (amc, { body }, { graph }) =>
    endsBeforeStart({ ...amc, ...body }, 'From', 'To')
      ? PERIOD_REFUSAL
      : success(graph.update(amc, body), 'AMC updated.'),
  ),
  'DELETE ppm/v3/amc': deleteNode('AMC', 'AMC deleted.'),
  'POST ppm/v3/action/amcupdate': updateStatus('AMC', (amc) =>
    amc._auto_status ? getStatusForDueDay(amc.To, amc._auto_status_open) : undefined,
  ),
}

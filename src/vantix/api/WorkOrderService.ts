import type { Asset } from '@/vantix/records/asset'
import type { WithUuid, Change, Draft, PPMNode, StoredList } from '@/vantix/records/node'
import type {
  StatusCount,
  WorkOrder,
  WorkOrderWithLinks,
  WorkOrderEscalation,
  WorkOrderRow,
  WorkOrderStatus,
} from '@/vantix/records/workOrder'
import { SITE_AND_USER_FIELDS } from './context'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'
import { pickFields, omitIfEmpty, omitFields } from './inputSteps'

export interface WorkOrderFilter {
  /** Requests only work orders that are assigned to the signed-in user. */
  isSelf?: boolean
  Status?: string
  /** Part of a "Sequence No". */
  seq_str?: string
  flag_delay?: boolean
  category_uuid?: string
  /** The first and the last day, as "YYYY-MM-DD". */
  from?: string
  to?: string
}

/** Set both flags to false for work orders, or to true for breakdowns. Different values request both kinds. */
export type ListQuery = WorkOrderFilter & { breakdown1: boolean; breakdown2: boolean; page_no: number }

type CountQuery = WorkOrderFilter & { breakdown: boolean }
type TextQuery = { str: string; breakdown: boolean; page_no: number }

/** Requests one page of the work orders of an asset, a location or a team. */
type RelatedQuery<Key extends string> = Record<Key, string> & { breakdown: boolean; Status: string; page_no: number }
type AssignedQuery<Key extends string> = RelatedQuery<Key> & { user_id: number }

/** `user_id` is the person who was added or removed, `Assigned` the complete list after this change. */
type Assignment = WithUuid & { user_id: number; Assigned: StoredList<number> }
type TeamAssignment = WithUuid & { team_uuid: string; AssignedTeam: StoredList<number> }

type NewWorkOrder = Draft<WorkOrder, 'Name' | 'Status' | 'breakdown'>
type AssetLink = Change<WorkOrder> & { asset_uuid: string; Asset: string }
type AssetUnlink = WithUuid & { workorder_uuid: string }

function toFilterQuery({ isSelf, from, to, ...filter }: WorkOrderFilter) {
  const period = { from: from && `${from} 00:00:00`, to: to && `${to} 23:59:59` }
  const query = { ...filter, ...period, ...(isSelf && SITE_AND_USER_FIELDS.user_id()) }
  return omitIfEmpty('Status', 'seq_str', 'flag_delay', 'category_uuid', 'from', 'to')(query)
}

type Rows = WorkOrderRow[]

// prettier-ignore
export const WorkOrderService = createMaintenanceService({
  getWoByFilter: get<Rows, ListQuery>('v3/workorder/filter', toFilterQuery, 'site_id'),
  getWoStatCount: get<StatusCount[], CountQuery>('v3/workorder/stats', toFilterQuery, omitFields('Status'), 'site_id'),
  filterWoOnStr: get<Rows, TextQuery>('v3/workorder/filter/str', 'site_id'),
  getWorkOrderByAsset: get<Rows, RelatedQuery<'asset_uuid'>>('v3/workorder/asset?per_page=5', 'site_id'),
  getWorkOrderByLocation: get<Rows, RelatedQuery<'location_uuid'>>('v3/workorder/location?per_page=5', 'site_id'),
  getWorkOrderByTeam: get<Rows, RelatedQuery<'team_uuid'>>('v3/workorder/team?per_page=5', 'site_id'),
  getAssignedWorkOrderByAsset: get<Rows, AssignedQuery<'asset_uuid'>>('v3/workorder/assigned/asset?per_page=5'),
  getAssignedWorkOrderByLocation: get<Rows, AssignedQuery<'location_uuid'>>('v3/workorder/assigned/location?per_page=5', 'site_id'),

  getWoByUuid: get<WorkOrderWithLinks[], WithUuid>('v4/workorder', pickFields('uuid'), 'site_id'),
  getWorkOrderBySequence: get<WorkOrder[], { sequence: string }>('v3/workorder/sequence', 'site_id'),
  getWorkOrderChecklist: get<PPMNode[], { workorder_uuid: string }>('v3/workorder/checklist'),
  getAssociatedAsset: get<Asset[], { wo_uuid: string }>('v3/workorder/associated/asset'),
  /** `wo_id` is the `_ID` of the work order. */
  getEscalations: get<WorkOrderEscalation[], { wo_id: number }>('v3/workorder/escalations', 'site_id'),
  getPpmStatus: get<WorkOrderStatus[]>('v3/status', 'site_id'),

  addWorkOrder: post<WorkOrder, NewWorkOrder>('v3/workorder', 'site_uuid', 'created_by'),
  addBreakdown: post<WorkOrder, NewWorkOrder>('v3/breakdown', 'site_uuid', 'created_by'),
  updateWorkOrder: put<WorkOrder, Change<WorkOrder>>('v3/workorder', omitFields('instruction'), 'site_uuid', 'updated_by'),
  deleteWorkOrder: deleteCall<unknown, WithUuid>('v3/workorder', pickFields('uuid')),

  assignWorkOrder: post<unknown, Assignment>('v3/workorder/assign', 'site_id'),
  deassignWorkOrder: post<unknown, Assignment>('v3/workorder/deassign', 'site_id'),
  assignWorkOrderToTeam: post<unknown, TeamAssignment>('v3/workorder/assign/team', 'site_id'),
  deassignWorkOrderToTeam: post<unknown, TeamAssignment>('v3/workorder/deassign/team', 'site_id'),
  associateAssetWithWo: put<unknown, AssetLink>('v3/workorder/associate/asset'),
  /** Send the record of the asset. */
  disassociateWoFromAsset: post<unknown, AssetUnlink>('v3/workorder/dissociate/asset'),
})

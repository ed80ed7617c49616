import type { Asset } from '@/vantix/records/asset'
import type { ByUuid, Change, Draft, PPMNode, StoredList } from '@/vantix/records/node'
import type {
  StatusCount,
  WorkOrder,
  WorkOrderBundle,
  WorkOrderEscalation,
  WorkOrderRow,
  WorkOrderStatus,
} from '@/vantix/records/workOrder'
import { CONTEXT } from './context'
import { deleteCall, get, maintenanceService, post, put } from './maintenanceService'
import { only, whenSet, createFieldRemover } from './shapes'

export interface WorkOrderFilter {
  /** Only what is assigned to the signed-in user. */
  isSelf?: boolean
  Status?: string
  /** Part of a "Sequence No". */
  seq_str?: string
  flag_delay?: boolean
  category_uuid?: string
  /** Days as "YYYY-MM-DD", both included. */
  from?: string
  to?: string
}

/** The flags choose the kind: both false for work orders, both true for breakdowns, true and false for all. */
export type ListQuery = WorkOrderFilter & { breakdown1: boolean; breakdown2: boolean; page_no: number }

type CountQuery = WorkOrderFilter & { breakdown: boolean }
type TextQuery = { str: string; breakdown: boolean; page_no: number }

/** A page of the work orders of an asset, a location or a team. */
type Of<Key extends string> = Record<Key, string> & { breakdown: boolean; Status: string; page_no: number }
type AssignedOf<Key extends string> = Of<Key> & { user_id: number }

/** Who was added or removed, and the whole list after that. */
type Assignment = ByUuid & { user_id: number; Assigned: StoredList<number> }
type TeamAssignment = ByUuid & { team_uuid: string; AssignedTeam: StoredList<number> }

type NewWorkOrder = Draft<WorkOrder, 'Name' | 'Status' | 'breakdown'>
type AssetLink = Change<WorkOrder> & { asset_uuid: string; Asset: string }
type AssetUnlink = ByUuid & { workorder_uuid: string }

function filtered({ isSelf, from, to, ...filter }: WorkOrderFilter) {
  const period = { from: from && `${from} 00:00:00`, to: to && `${to} 23:59:59` }
  const query = { ...filter, ...period, ...(isSelf && CONTEXT.user_id()) }
  return whenSet('Status', 'seq_str', 'flag_delay', 'category_uuid', 'from', 'to')(query)
}

type Rows = WorkOrderRow[]

// prettier-ignore
export const WorkOrderService = maintenanceService({
  getWoByFilter: get<Rows, ListQuery>('v3/workorder/filter', filtered, 'site_id'),
  getWoStatCount: get<StatusCount[], CountQuery>('v3/workorder/stats', filtered, createFieldRemover('Status'), 'site_id'),
  filterWoOnStr: get<Rows, TextQuery>('v3/workorder/filter/str', 'site_id'),
  getWorkOrderByAsset: get<Rows, Of<'asset_uuid'>>('v3/workorder/asset?per_page=5', 'site_id'),
  getWorkOrderByLocation: get<Rows, Of<'location_uuid'>>('v3/workorder/location?per_page=5', 'site_id'),
  getWorkOrderByTeam: get<Rows, Of<'team_uuid'>>('v3/workorder/team?per_page=5', 'site_id'),
  getAssignedWorkOrderByAsset: get<Rows, AssignedOf<'asset_uuid'>>('v3/workorder/assigned/asset?per_page=5'),
  getAssignedWorkOrderByLocation: get<Rows, AssignedOf<'location_uuid'>>('v3/workorder/assigned/location?per_page=5', 'site_id'),

  getWoByUuid: get<WorkOrderBundle[], ByUuid>('v4/workorder', only('uuid'), 'site_id'),
  getWorkOrderBySequence: get<WorkOrder[], { sequence: string }>('v3/workorder/sequence', 'site_id'),
  getWorkOrderChecklist: get<PPMNode[], { workorder_uuid: string }>('v3/workorder/checklist'),
  getAssociatedAsset: get<Asset[], { wo_uuid: string }>('v3/workorder/associated/asset'),
  /** By the work order's `_ID`. */
  getEscalations: get<WorkOrderEscalation[], { wo_id: number }>('v3/workorder/escalations', 'site_id'),
  getPpmStatus: get<WorkOrderStatus[]>('v3/status', 'site_id'),

  addWorkOrder: post<WorkOrder, NewWorkOrder>('v3/workorder', 'site_uuid', 'created_by'),
  addBreakdown: post<WorkOrder, NewWorkOrder>('v3/breakdown', 'site_uuid', 'created_by'),
  updateWorkOrder: put<WorkOrder, Change<WorkOrder>>('v3/workorder', createFieldRemover('instruction'), 'site_uuid', 'updated_by'),
  deleteWorkOrder: deleteCall<unknown, ByUuid>('v3/workorder', only('uuid')),

  assignWorkOrder: post<unknown, Assignment>('v3/workorder/assign', 'site_id'),
  deassignWorkOrder: post<unknown, Assignment>('v3/workorder/deassign', 'site_id'),
  assignWorkOrderToTeam: post<unknown, TeamAssignment>('v3/workorder/assign/team', 'site_id'),
  deassignWorkOrderToTeam: post<unknown, TeamAssignment>('v3/workorder/deassign/team', 'site_id'),
  associateAssetWithWo: put<unknown, AssetLink>('v3/workorder/associate/asset'),
  /** Takes the record of the asset. */
  disassociateWoFromAsset: post<unknown, AssetUnlink>('v3/workorder/dissociate/asset'),
})

import type { Asset } from '@/vantix/records/asset'
import type { WithUuid, Change, Draft, Paging, Period, PPMNode } from '@/vantix/records/node'
import type { PM, PMWithNames, PMRow, Schedule } from '@/vantix/records/pm'
import type { CalendarRow, WorkOrder } from '@/vantix/records/workOrder'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'
import { defineNewWindowRequest } from './windowRequests'
import { pickFields, omitIfEmpty } from './inputSteps'

export interface PMFilter extends Partial<Paging> {
  name?: string
  /** `asset` and `pm_category` are uuids. */
  asset?: string
  pm_category?: string
  asset_name?: string
  frequency?: 'Daily' | 'Monthly' | 'Yearly' | ''
}

type PmRef = { pm_uuid: string }
type CalendarQuery = Period & { category_uuid?: string; future_wo?: boolean }
type ReportQuery = Period & { category_uuid: string; future_wo: 0 | 1 }
/** The service numbers a new work order after storing it, so the reply contains the number only in `metadata`. */
type WorkOrderFromPm = WorkOrder & { metadata?: { post_processes_response?: { data?: Partial<WorkOrder> }[] } }
type PickedIds = { item_ids: string[] }

/**
 * For every filter that is not used, the service expects a 1 under a key that ends in `_opt`. `asset` and `asset_name`
 * share the key `asset_opt`.
 */
function flagEmptyFilters(filter: PMFilter) {
  const flagEmptyValues = (...values: unknown[]) => values.filter((value) => !value).map(() => 1)
  return {
    ...omitIfEmpty(...Object.keys(filter))(filter),
    asset_opt: flagEmptyValues(filter.asset, filter.asset_name),
    pm_category_opt: flagEmptyValues(filter.pm_category),
    frequency_opt: flagEmptyValues(filter.frequency),
  }
}

// prettier-ignore
export const PMService = createMaintenanceService({
  getPMBySite: get<PMRow[], PMFilter>('v3/pm', flagEmptyFilters, 'site_id'),
  getAllPm: get<PMWithNames[]>('v3/pm/all', 'site_id'),
  getPMByAsset: get<PMRow[], { asset_uuid: string }>('v3/asset/pm', 'site_id'),
  getAssociatedAsset: get<Asset[], PmRef>('v3/pm/asset'),
  getAssociatedChecklist: get<PPMNode[], PmRef>('v3/pm/checklist'),
  getDateWiseWokOrder: get<CalendarRow[], CalendarQuery>('v3/callender/workorders', omitIfEmpty('category_uuid', 'future_wo'), 'society_id'),

  addPM: post<PM, Draft<PM, 'Name'>>('v3/pm', 'site_uuid', 'created_by'),
  updatePM: put<PM, Change<PM>>('v3/pm', 'site_uuid', 'updated_by'),
  /** Copies only the maintenance plan and its instructions. The caller must copy the schedules. */
  clonePM: post<PM, Draft<PM, 'Name'>>('v3/pm/clone', 'site_uuid', 'created_by'),
  deletePM: deleteCall<unknown, WithUuid>('v3/pm'),
  bulkUpdatePm: put<unknown, PickedIds & { fields_update_config: unknown }>('v3/pm/bulkupdate'),
  bulkDeletePm: deleteCall<unknown, PickedIds>('v3/pm/bulkdelete'),
  pmBulkUpdate: put<unknown, object>('v3/pm/bulk/update'),
  /** The service expects the `_ID` of the maintenance plan under the key `uuid`. */
  createWoFromPm: post<{ wo: WorkOrderFromPm }, Pick<PM, '_ID'>>('v3/action/createwofrompm', ({ _ID }) => ({ uuid: _ID })),

  associatePmToAsset: post<unknown, WithUuid & { asset_uuid: string }>('v3/pm/asset', 'created_by'),
  dissociatePmFromAsset: post<unknown, object>('v3/pm/dissociate/asset'),
  associatePmToChecklist: post<unknown, Partial<PMRow> & { checklist_uuid: string }>('v3/pm/checklist', 'created_by'),

  getSchedule: get<Schedule[], PmRef>('v3/schedule/pm'),
  addSchedule: post<Schedule, Draft<Schedule, 'pm_uuid' | 'cron' | 'active'>>('v3/schedule/pm', 'created_by'),
  updateSchedule: put<Schedule, Change<Schedule>>('v3/schedule'),
  deleteSchedule: deleteCall<unknown, WithUuid>('v3/schedule', pickFields('uuid')),

  /** Downloads the work orders of one maintenance plan. `from` and `to` contain a time. */
  downloadWoReport: defineNewWindowRequest<Period & WithUuid>('v3/pmworkorderreport?view=download', 'site_id'),
  downloadMultipleWoReport: defineNewWindowRequest<ReportQuery>('v3/multiplepmworkorderreport?view=download', 'site_id'),
  /** Downloads all work orders of a period. `from` and `to` are days. */
  downloadWOReport: defineNewWindowRequest<Period>('v3/workorder/export', 'site_id'),
  exportAllPms: defineNewWindowRequest<void>('v3/export/pm', 'site_id'),
})

import type { Asset } from '@/vantix/records/asset'
import type { ByUuid, Change, Draft, Paging, Period, PPMNode } from '@/vantix/records/node'
import type { PM, PMDisplay, PMRow, Schedule } from '@/vantix/records/pm'
import type { CalendarRow, WorkOrder } from '@/vantix/records/workOrder'
import { deleteCall, get, maintenanceService, post, put } from './maintenanceService'
import { createWindowCall } from './newWindow'
import { only, whenSet } from './shapes'

export interface PMFilter extends Partial<Paging> {
  name?: string
  /** The uuids of an asset and of a category. */
  asset?: string
  pm_category?: string
  asset_name?: string
  frequency?: 'Daily' | 'Monthly' | 'Yearly' | ''
}

type OfPm = { pm_uuid: string }
type CalendarQuery = Period & { category_uuid?: string; future_wo?: boolean }
type ReportQuery = Period & { category_uuid: string; future_wo: 0 | 1 }
/** The number is given by a later step of the service, which reports it here. */
type MadeFromPm = WorkOrder & { metadata?: { post_processes_response?: { data?: Partial<WorkOrder> }[] } }
type Picked = { item_ids: string[] }

/** Each filter that is not used is named to the service by a 1 under its `_opt` key. Two share `asset_opt`. */
function withMarkers(filter: PMFilter) {
  const markers = (...values: unknown[]) => values.filter((value) => !value).map(() => 1)
  return {
    ...whenSet(...Object.keys(filter))(filter),
    asset_opt: markers(filter.asset, filter.asset_name),
    pm_category_opt: markers(filter.pm_category),
    frequency_opt: markers(filter.frequency),
  }
}

// prettier-ignore
export const PMService = maintenanceService({
  getPMBySite: get<PMRow[], PMFilter>('v3/pm', withMarkers, 'site_id'),
  getAllPm: get<PMDisplay[]>('v3/pm/all', 'site_id'),
  getPMByAsset: get<PMRow[], { asset_uuid: string }>('v3/asset/pm', 'site_id'),
  getAssociatedAsset: get<Asset[], OfPm>('v3/pm/asset'),
  getAssociatedChecklist: get<PPMNode[], OfPm>('v3/pm/checklist'),
  getDateWiseWokOrder: get<CalendarRow[], CalendarQuery>('v3/callender/workorders', whenSet('category_uuid', 'future_wo'), 'society_id'),

  addPM: post<PM, Draft<PM, 'Name'>>('v3/pm', 'site_uuid', 'created_by'),
  updatePM: put<PM, Change<PM>>('v3/pm', 'site_uuid', 'updated_by'),
  /** Copies the PM with its instructions, and nothing else. */
  clonePM: post<PM, Draft<PM, 'Name'>>('v3/pm/clone', 'site_uuid', 'created_by'),
  deletePM: deleteCall<unknown, ByUuid>('v3/pm'),
  bulkUpdatePm: put<unknown, Picked & { fields_update_config: unknown }>('v3/pm/bulkupdate'),
  bulkDeletePm: deleteCall<unknown, Picked>('v3/pm/bulkdelete'),
  pmBulkUpdate: put<unknown, object>('v3/pm/bulk/update'),
  /** The service calls the key `uuid`, and wants the `_ID` in it. */
  createWoFromPm: post<{ wo: MadeFromPm }, Pick<PM, '_ID'>>('v3/action/createwofrompm', ({ _ID }) => ({ uuid: _ID })),

  associatePmToAsset: post<unknown, ByUuid & { asset_uuid: string }>('v3/pm/asset', 'created_by'),
  dissociatePmFromAsset: post<unknown, object>('v3/pm/dissociate/asset'),
  associatePmToChecklist: post<unknown, Partial<PMRow> & { checklist_uuid: string }>('v3/pm/checklist', 'created_by'),

  getSchedule: get<Schedule[], OfPm>('v3/schedule/pm'),
  addSchedule: post<Schedule, Draft<Schedule, 'pm_uuid' | 'cron' | 'active'>>('v3/schedule/pm', 'created_by'),
  updateSchedule: put<Schedule, Change<Schedule>>('v3/schedule'),
  deleteSchedule: deleteCall<unknown, ByUuid>('v3/schedule', only('uuid')),

  /** The work orders of one PM, between two times. */
  downloadWoReport: createWindowCall<Period & ByUuid>('v3/pmworkorderreport?view=download', 'site_id'),
  downloadMultipleWoReport: createWindowCall<ReportQuery>('v3/multiplepmworkorderreport?view=download', 'site_id'),
  /** All work orders between two days. */
  downloadWOReport: createWindowCall<Period>('v3/workorder/export', 'site_id'),
  exportAllPms: createWindowCall<void>('v3/export/pm', 'site_id'),
})

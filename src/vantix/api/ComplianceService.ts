import type { Asset } from '@/vantix/records/asset'
import type {
  Compliance,
  ComplianceAttribute,
  ComplianceWithLinks,
  ComplianceRow,
  MasterCompliance,
  MasterRow,
} from '@/vantix/records/compliance'
import type { WithUuid, Change, Draft, Period, UpdatedStatus } from '@/vantix/records/node'
import type { Schedule } from '@/vantix/records/pm'
import type { StatusCount } from '@/vantix/records/workOrder'
import { deleteCall, get, createMainService, createMaintenanceService, post, put } from './createService'
import { defineNewWindowRequest } from './windowRequests'
import { pickFields, omitIfEmpty } from './inputSteps'

export interface ComplianceFilter extends Partial<Period> {
  /** "ALL" has the same effect as no status. */
  Status?: string
  str?: string
  /** Lists only the compliance items of the asset or series (`MasterCompliance`) with this uuid. */
  parent_uuid?: string
  page_no?: number
}

function omitUnusedFilters(filter: ComplianceFilter) {
  const query = { ...filter, Status: filter.Status === 'ALL' ? '' : filter.Status }
  return omitIfEmpty(...Object.keys(query))(query)
}

type Rows = ComplianceRow[]
type WithAsset<T> = (T & { a?: Asset | null })[]

// prettier-ignore
export const ComplianceService = {
  ...createMaintenanceService({
    getComplianceByFilter: get<Rows, ComplianceFilter>('v3/compliance/filter', omitUnusedFilters, 'site_id'),
    filterComplianceOnStr: get<Rows, { str: string; page_no: number }>('v3/compliance/filter/str', 'site_id'),
    getComplianceByAsset: get<Rows, { asset_uuid: string; Status: string; page_no: number }>('v3/compliance/asset?per_page=5'),
    /** `from_date` is the first day of the period. "0000-00-00" means all time. */
    getComplianceStatCount: get<StatusCount[], { from_date: string }>('v3/compliance/stats', 'site_id'),
    getComplianceByUuid: get<ComplianceWithLinks[], WithUuid>('v3/compliance', pickFields('uuid'), 'site_id'),

    addCompliance: post<Compliance, Draft<Compliance, 'Name'>>('v3/compliance', 'site_uuid', 'created_by'),
    updateCompliance: put<Compliance, Change<Compliance>>('v3/compliance', 'site_uuid', 'updated_by'),
    deleteCompliance: deleteCall<unknown, WithUuid>('v3/compliance', pickFields('uuid')),
    /** Makes the service update the status. Call it after a change of "Due Date" or `_auto_status_open`. */
    actionComplianceUpdate: post<UpdatedStatus, Change<Compliance>>('v3/action/complianceupdate'),

    getAssociatedAsset: get<Asset[], { compliance_uuid: string }>('v3/compliance/associated/asset'),
    associateAssetWithCompliance: put<unknown, Change<Compliance>>('v3/compliance/associate/asset'),
    disassociateComplianceFromAsset: post<unknown, object>('v3/compliance/dissociate/asset'),

    getComplianceAttributeByUuid: get<ComplianceAttribute[], { cmp_uuid: string }>('v3/compliance/attribute', 'site_id'),
    addComplianceAttribute: post<ComplianceAttribute, Draft<ComplianceAttribute, 'cmp_uuid'>>('v3/compliance/attribute', 'created_by'),
    updateAttribute: put<ComplianceAttribute, Change<ComplianceAttribute>>('v3/compliance/attribute', 'updated_by'),

    /** Send the uuid of the compliance item as `pm_uuid`. */
    addSchedule: post<Schedule, Draft<Schedule, 'pm_uuid' | 'cron' | 'active' | 'created_by'>>('v3/schedule/compliance'),
    updateSchedule: put<Schedule, Change<Schedule>>('v3/schedule'),
    deleteSchedule: deleteCall<unknown, WithUuid>('v3/schedule', pickFields('uuid')),

    getMasterCompliances: get<MasterRow[]>('v3/mcs', 'site_id'),
    getMasterCompliance: get<WithAsset<{ mc: MasterCompliance }>, WithUuid>('v3/mc', pickFields('uuid'), 'site_id'),
    /** `getCurrentCompliance` and `getMcHistory` need the uuid of a `MasterCompliance`, not of a compliance item. */
    getCurrentCompliance: get<WithAsset<{ c: Compliance }>, WithUuid>('v3/mc/current', pickFields('uuid'), 'site_id'),
    getMcHistory: get<Compliance[], WithUuid>('v3/mc/compliances', pickFields('uuid'), 'site_id'),
    addMasterCompliance: post<MasterCompliance, Draft<MasterCompliance, 'Name'>>('v3/mc', 'site_uuid', 'created_by'),
    updateMc: put<MasterCompliance, Change<MasterCompliance>>('v3/mc', 'site_uuid', 'updated_by'),
    updateMasterCompliance: post<MasterCompliance, Change<MasterCompliance>>('v3/mc'),
    /** Send the whole record. */
    deleteMc: deleteCall<unknown, MasterCompliance>('v3/mc', 'site_uuid', 'updated_by'),
  }),
  ...createMainService({
    exportMc: defineNewWindowRequest<Period>('getcustomreport', 'site_id'),
  }),
}

import type { Asset } from '@/vantix/records/asset'
import type {
  Compliance,
  ComplianceAttribute,
  ComplianceBundle,
  ComplianceRow,
  MasterCompliance,
  MasterRow,
} from '@/vantix/records/compliance'
import type { ByUuid, Change, Draft, Period, Rejudged } from '@/vantix/records/node'
import type { Schedule } from '@/vantix/records/pm'
import type { StatusCount } from '@/vantix/records/workOrder'
import { deleteCall, get, mainService, maintenanceService, post, put } from './maintenanceService'
import { createWindowCall } from './newWindow'
import { only, whenSet } from './shapes'

export interface ComplianceFilter extends Partial<Period> {
  /** "ALL" is as good as none. */
  Status?: string
  str?: string
  /** The master compliance or the asset whose items are listed. */
  parent_uuid?: string
  page_no?: number
}

function filtered(filter: ComplianceFilter) {
  const query = { ...filter, Status: filter.Status === 'ALL' ? '' : filter.Status }
  return whenSet(...Object.keys(query))(query)
}

type Rows = ComplianceRow[]
type WithAsset<T> = (T & { a?: Asset | null })[]

// prettier-ignore
export const ComplianceService = {
  ...maintenanceService({
    getComplianceByFilter: get<Rows, ComplianceFilter>('v3/compliance/filter', filtered, 'site_id'),
    filterComplianceOnStr: get<Rows, { str: string; page_no: number }>('v3/compliance/filter/str', 'site_id'),
    getComplianceByAsset: get<Rows, { asset_uuid: string; Status: string; page_no: number }>('v3/compliance/asset?per_page=5'),
    /** From "0000-00-00" for all time. */
    getComplianceStatCount: get<StatusCount[], { from_date: string }>('v3/compliance/stats', 'site_id'),
    getComplianceByUuid: get<ComplianceBundle[], ByUuid>('v3/compliance', only('uuid'), 'site_id'),

    addCompliance: post<Compliance, Draft<Compliance, 'Name'>>('v3/compliance', 'site_uuid', 'created_by'),
    updateCompliance: put<Compliance, Change<Compliance>>('v3/compliance', 'site_uuid', 'updated_by'),
    deleteCompliance: deleteCall<unknown, ByUuid>('v3/compliance', only('uuid')),
    /** After a change of "Due Date" or `_auto_status_open`. */
    actionComplianceUpdate: post<Rejudged, Change<Compliance>>('v3/action/complianceupdate'),

    getAssociatedAsset: get<Asset[], { compliance_uuid: string }>('v3/compliance/associated/asset'),
    associateAssetWithCompliance: put<unknown, Change<Compliance>>('v3/compliance/associate/asset'),
    disassociateComplianceFromAsset: post<unknown, object>('v3/compliance/dissociate/asset'),

    getComplianceAttributeByUuid: get<ComplianceAttribute[], { cmp_uuid: string }>('v3/compliance/attribute', 'site_id'),
    addComplianceAttribute: post<ComplianceAttribute, Draft<ComplianceAttribute, 'cmp_uuid'>>('v3/compliance/attribute', 'created_by'),
    updateAttribute: put<ComplianceAttribute, Change<ComplianceAttribute>>('v3/compliance/attribute', 'updated_by'),

    /** The item's uuid goes in `pm_uuid`. */
    addSchedule: post<Schedule, Draft<Schedule, 'pm_uuid' | 'cron' | 'active' | 'created_by'>>('v3/schedule/compliance'),
    updateSchedule: put<Schedule, Change<Schedule>>('v3/schedule'),
    deleteSchedule: deleteCall<unknown, ByUuid>('v3/schedule', only('uuid')),

    getMasterCompliances: get<MasterRow[]>('v3/mcs', 'site_id'),
    getMasterCompliance: get<WithAsset<{ mc: MasterCompliance }>, ByUuid>('v3/mc', only('uuid'), 'site_id'),
    /** This and the history take the master compliance. */
    getCurrentCompliance: get<WithAsset<{ c: Compliance }>, ByUuid>('v3/mc/current', only('uuid'), 'site_id'),
    getMcHistory: get<Compliance[], ByUuid>('v3/mc/compliances', only('uuid'), 'site_id'),
    addMasterCompliance: post<MasterCompliance, Draft<MasterCompliance, 'Name'>>('v3/mc', 'site_uuid', 'created_by'),
    updateMc: put<MasterCompliance, Change<MasterCompliance>>('v3/mc', 'site_uuid', 'updated_by'),
    updateMasterCompliance: post<MasterCompliance, Change<MasterCompliance>>('v3/mc'),
    /** Takes the whole record. */
    deleteMc: deleteCall<unknown, MasterCompliance>('v3/mc', 'site_uuid', 'updated_by'),
  }),
  ...mainService({
    exportMc: createWindowCall<Period>('getcustomreport', 'site_id'),
  }),
}

import type { Change, PPMNode } from '@/vantix/records/node'
import type { Reason, Tax, Unit } from '@/vantix/records/stock'
import { get, createMaintenanceService, post, put } from './createService'

/** `date` has the format "DD/MM/YYYY". */
type Day = { date: string }

export const ReasonService = createMaintenanceService({
  getReasons: get<Reason[]>('v3/reason', 'uuid_as_site_id'),
  addReason: post<Reason, { Reason: string }>('v3/reason', 'uuid_as_site_id', 'created_by'),
})

export const TaxService = createMaintenanceService({
  getTaxes: get<Tax[]>('v3/taxes', 'uuid_as_site_id'),
  addTax: post<Tax, { Rate: number }>('v3/tax', 'site_uuid', 'created_by'),
})

export const UnitService = createMaintenanceService({
  getUnits: get<Unit[]>('v3/measuringunit', 'uuid_as_site_id'),
  addUnit: post<Unit, { Unit: string }>('v3/measuringunit', 'site_uuid', 'created_by'),
  updateUnit: put<Unit, Change<Unit>>('v3/measuringunit'),
})

export const DateService = createMaintenanceService({
  getDate: get<PPMNode[], Day>('v3/date', 'uuid_as_site_id'),
  addDate: post<PPMNode, Day>('v3/date', 'uuid_as_site_id', 'created_by'),
})

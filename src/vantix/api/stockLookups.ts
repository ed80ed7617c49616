// The short lists of the stock side. Its pages have no site in their address, so the caller names it.
import type { SiteUuid } from '@/common/session/sessionRecord'
import type { Change, PPMNode } from '@/vantix/records/node'
import { get, maintenanceService, post, put } from './maintenanceService'

type OfSite = { site_id: SiteUuid }
type Entry = Partial<PPMNode> & OfSite

/** The date is written "DD/MM/YYYY". */
type Day = OfSite & { date: string }

export const ReasonService = maintenanceService({
  getReasons: get<PPMNode[], OfSite>('v3/reason'),
  addReason: post<PPMNode, Entry>('v3/reason'),
})

export const TaxService = maintenanceService({
  getTaxes: get<PPMNode[], OfSite>('v3/taxes'),
  addTax: post<PPMNode, Entry>('v3/tax'),
})

export const UnitService = maintenanceService({
  getUnits: get<PPMNode[], OfSite>('v3/measuringunit'),
  addUnit: post<PPMNode, Entry>('v3/measuringunit'),
  updateUnit: put<PPMNode, Change<PPMNode>>('v3/measuringunit'),
})

export const DateService = maintenanceService({
  getDate: get<PPMNode[], Day>('v3/date'),
  addDate: post<PPMNode, Day>('v3/date', 'created_by'),
})

import type { SiteId } from '@/common/session/sessionRecord'
import { activeSiteId, linkedSites, type LinkedSite, type SiteRecord } from './AuthService'
import { get, getBare, mainService, maintenanceService, post } from './maintenanceService'

export interface SiteSettings {
  /** The site whose vendors this one uses, and may not change. */
  vendor_ref_site_id?: SiteId
  [other: string]: unknown
}

export interface BulkPmSetup {
  copy_type: string
  asset_ids: unknown[]
  map: unknown
  category_id?: unknown
  assigned?: unknown
}

export const SiteService = {
  ...maintenanceService({
    getSiteBySiteId: get<SiteRecord[], { site_id: SiteId }>('v3/site'),
    addSite: post<SiteRecord, { site_id: SiteId; active?: boolean }>('v3/site'),
    setupSite: post<unknown, { service: 'VANTIX' | 'STOCK' | 'PURCHASE' }>('v3/setup'),
    setupPm: post<unknown, BulkPmSetup>('v3/setup/pm'),
    cloneSite: post<unknown, object>('v3/setup/sitecloner'),
    setupDemoData: post<unknown, void>('v3/setupdemodata', () => []),
    cloneChecklists: post<unknown, { from_site_id: SiteId }>('v3/setup/sitecloner/checklists'),
    getPPMConfig: getBare<SiteSettings>('v3/sitesettings', 'site_id'),
  }),
  ...mainService({
    getLinkedSite: get<Record<string, LinkedSite>>('linkedsites'),
  }),
  getSocietyId: activeSiteId,
  getAllStoredSites: linkedSites.get,
}

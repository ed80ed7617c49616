import type { ApiReply } from '@/common/http/reply'
import { request } from '@/common/http/request'
import type { SiteId } from '@/common/session/sessionRecord'
import { getActiveSiteId, storedLinkedSites, type LinkedSite, type SiteRecord } from './AuthService'
import { get, getRawReply, createMainService, createMaintenanceService, post } from './createService'

export interface SiteSettings {
  /** The id of another site, whose vendors this site uses but can't change. */
  vendor_ref_site_id?: SiteId
  report_emails?: { inventory_stock_alerts?: string[] }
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
  ...createMaintenanceService({
    getSiteBySiteId: get<SiteRecord[], { site_id: SiteId }>('v3/site'),
    addSite: post<SiteRecord, { site_id: SiteId; active?: boolean }>('v3/site'),
    setupSite: post<unknown, { service: 'VANTIX' | 'STOCK' | 'PURCHASE' }>('v3/setup'),
    setupPm: post<unknown, BulkPmSetup>('v3/setup/pm'),
    // The body can be any JSON value. `post` would copy a list into an object with numbered keys, so the request is
    // sent directly.
    cloneSite: (address) => (body: unknown) =>
      request<ApiReply>('POST', address('v3/setup/sitecloner'), { body: body as object }),
    setupDemoData: post<unknown, void>('v3/setupdemodata', () => []),
    cloneChecklists: post<unknown, { from_site_id: SiteId }>('v3/setup/sitecloner/checklists'),
    getPPMConfig: getRawReply<SiteSettings>('v3/sitesettings', 'site_id'),
    setPPMConfig: post<unknown, SiteSettings>('v3/sitesettings', 'updated_by', (settings) => ({
      data: { ...settings, updated_at: Date.now() },
    })),
  }),
  ...createMainService({
    getLinkedSite: get<Record<string, LinkedSite>>('linkedsites'),
  }),
  getSocietyId: getActiveSiteId,
  getAllStoredSites: storedLinkedSites.get,
}

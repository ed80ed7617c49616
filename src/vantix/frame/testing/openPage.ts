import type { SiteId, SiteUuid } from '@/common/session/sessionRecord'
import { readSession } from '@/common/session/session'
import { setPageRequestSettings } from '@/common/http/request'
import { openAddress } from '@/common/testing/harness'
import { storedLinkedSites, type LinkedSite } from '@/vantix/api/AuthService'
import { httpInterceptor } from '../httpInterceptor'
import { session } from '../session'

export function createLinkedSites(isSetUpById: Record<number, boolean>): Record<string, LinkedSite> {
  const createSite = (id: SiteId, is_setup_vantix: boolean) => ({
    id,
    name: id === 12 ? 'Green Park' : 'Hill View',
    ppm_site: { uuid: `site-${id}` as SiteUuid, site_id: id, is_setup_vantix },
  })
  return Object.fromEntries(
    Object.entries(isSetUpById).map(([id, isSetUp]) => [id, createSite(Number(id) as SiteId, isSetUp)]),
  )
}

/** Opens a page that has not called `startSession` yet. `stored` are the sites that an earlier page has stored. */
export function openPage(address: string, stored?: Record<string, LinkedSite>): void {
  openAddress(address)
  setPageRequestSettings(httpInterceptor)
  if (stored) storedLinkedSites.set(stored)
  Object.assign(session, { user: readSession(), sites: stored, siteListState: 'awaited' })
}

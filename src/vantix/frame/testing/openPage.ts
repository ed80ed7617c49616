import type { SiteId, SiteUuid } from '@/common/session/sessionRecord'
import { readSession } from '@/common/session/session'
import { setPageRequestSettings } from '@/common/http/request'
import { openAddress } from '@/common/testing/harness'
import { storedLinkedSites, type LinkedSite } from '@/vantix/api/AuthService'
import { httpInterceptor } from '../httpInterceptor'
import { session } from '../session'

/** Linked sites by number, each set up or not. */
export function sitesOf(setUp: Record<number, boolean>): Record<string, LinkedSite> {
  const site = (id: SiteId, is_setup_vantix: boolean) => ({
    id,
    name: id === 12 ? 'Green Park' : 'Hill View',
    ppm_site: { uuid: `site-${id}` as SiteUuid, site_id: id, is_setup_vantix },
  })
  return Object.fromEntries(Object.entries(setUp).map(([id, is]) => [id, site(Number(id) as SiteId, is)]))
}

/** A page that has just loaded, before its session start, with the sites that an earlier start stored. */
export function openPage(address: string, stored?: Record<string, LinkedSite>): void {
  openAddress(address)
  setPageRequestSettings(httpInterceptor)
  if (stored) storedLinkedSites.set(stored)
  Object.assign(session, { user: readSession(), sites: stored, siteState: 'awaited' })
}

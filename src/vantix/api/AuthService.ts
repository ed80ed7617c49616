// Determines the site that the page works on. This module doesn't import the framework, because the technician page
// sends its first request before the framework has loaded.
import { readPageSession } from '@/common/http/sessionQuery'
import { readSession } from '@/common/session/session'
import type { SiteId, SiteUuid } from '@/common/session/sessionRecord'
import { storedValue } from '@/common/session/storedValue'

/** The record of a site in the maintenance service. */
export interface SiteRecord {
  uuid?: SiteUuid
  site_id: SiteId
  active?: boolean
  is_setup_vantix?: boolean
  is_setup_purchase?: boolean
}

export interface LinkedSite {
  id: SiteId
  name: string
  /** Missing until the site has been set up. */
  ppm_site?: SiteRecord | null
}

export const storedLinkedSites = storedValue<Record<string, LinkedSite>>('ppm_sites')

export function getActiveSiteIdFromUrl(): SiteId | undefined {
  const [, digits] = /\/site\/(\d+)(?:[/?]|$)/.exec(location.hash) ?? []
  return digits ? (Number(digits) as SiteId) : undefined
}

/** The site record of the person's own society. The stock and purchase pages store it. */
export const storedOwnSite = storedValue<SiteRecord>('ppm_site')

/** The address of a stock or purchase page contains no site. These pages always work on the person's own society. */
function getOwnSite(): LinkedSite | undefined {
  const user = /\/(stock|purchase)\/[^/]*$/.test(location.pathname) ? readSession() : undefined
  return user && { id: user.societyId, name: user.society_name ?? '', ppm_site: storedOwnSite.get() }
}

export const getActiveSite = (): LinkedSite | undefined =>
  getOwnSite() ?? storedLinkedSites.get()?.[getActiveSiteIdFromUrl() ?? '']

/** Returns the linked site with the smallest id. */
export const getFirstSite = (): LinkedSite | undefined => Object.values(storedLinkedSites.get() ?? {})[0]

/**
 * Returns the id of the current site, or undefined if the person is not linked to the site in the address. After
 * sign-in, the first screen doesn't wait for the linked sites. Until they are loaded, the id in the address is used
 * without this check.
 */
export const getActiveSiteId = () =>
  getActiveSite()?.id ?? (storedLinkedSites.get() ? undefined : getActiveSiteIdFromUrl())

/** Identifies the person and the site in a request. */
export function getSessionParameters() {
  const user = readPageSession()
  return user && { 'api-token': user.api_token, 'user-id': user.id, 'site-id': getActiveSiteId() ?? null }
}

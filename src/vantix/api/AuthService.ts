// Which site the page works on. No framework here: the technician's first request needs it before that arrives.
import { readOwnSession } from '@/common/http/sessionQuery'
import { readSession } from '@/common/session/session'
import type { SiteId, SiteUuid } from '@/common/session/sessionRecord'
import { storedValue } from '@/common/session/stored'

/** A site's record in the maintenance graph. */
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
  /** Missing until the site has been through its onboarding. */
  ppm_site?: SiteRecord | null
}

export const storedLinkedSites = storedValue<Record<string, LinkedSite>>('ppm_sites')

export function getActiveSiteIdFromUrl(): SiteId | undefined {
  const [, digits] = /\/site\/(\d+)(?:[/?]|$)/.exec(location.hash) ?? []
  return digits ? (Number(digits) as SiteId) : undefined
}

/** The record of the user's own society, which the stock and purchase pages keep. */
export const storedOwnSite = storedValue<SiteRecord>('ppm_site')

/** Those two pages have no site in their address: they work on the user's own society. */
function ownSite(): LinkedSite | undefined {
  const user = /\/(stock|purchase)\/[^/]*$/.test(location.pathname) ? readSession() : undefined
  return user && { id: user.societyId, name: user.society_name ?? '', ppm_site: storedOwnSite.get() }
}

export const getActiveSite = (): LinkedSite | undefined =>
  ownSite() ?? storedLinkedSites.get()?.[getActiveSiteIdFromUrl() ?? '']

/** The linked site with the smallest number. */
export const getFirstSite = (): LinkedSite | undefined => Object.values(storedLinkedSites.get() ?? {})[0]

/**
 * The site of the address, unless the user is known not to be linked to it. Right after a sign-in the linked sites
 * are still on their way, and the first screen does not wait for them.
 */
export const getActiveSiteId = () =>
  getActiveSite()?.id ?? (storedLinkedSites.get() ? undefined : getActiveSiteIdFromUrl())

/** Who is asking, and for which site. */
export function getSessionParameters() {
  const user = readOwnSession()
  return user && { 'api-token': user.api_token, 'user-id': user.id, 'site-id': getActiveSiteId() ?? null }
}

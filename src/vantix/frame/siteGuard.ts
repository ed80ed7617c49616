import type { RouteLocationNormalized } from 'vue-router'
import { getFirstSite } from '../api/AuthService'
import { isSiteSetUp, session } from './session'

/** Returns the address to open instead if the page can't work on the requested site. */
export function getRedirectAddress({ path, fullPath, matched, params }: RouteLocationNormalized): string | undefined {
  const firstSite = getFirstSite()
  const firstSiteAddress = firstSite && `/site/${firstSite.id}`
  if (!path.startsWith('/site/')) return firstSiteAddress && firstSiteAddress + fullPath
  const isKnownScreen = matched.some(({ meta }) => meta.screen)
  if (!isKnownScreen) return firstSiteAddress
  if (session.siteListState !== 'fresh') return undefined

  const site = session.sites?.[String(params.siteId)]
  if (!site) return firstSiteAddress
  const onboardingAddress = `/site/${site.id}/get-started`
  return isSiteSetUp(site) || path === onboardingAddress ? undefined : onboardingAddress
}

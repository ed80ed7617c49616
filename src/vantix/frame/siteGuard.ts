import type { RouteLocationNormalized } from 'vue-router'
import { getFirstSite, isSiteSetUp } from '../api/AuthService'
import { session } from './session'

/**
 * If the requested page can't be opened, for example because its site is unknown, returns the address of another page.
 */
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

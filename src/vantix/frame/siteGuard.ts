import type { RouteLocationNormalized } from 'vue-router'
import { getFirstSite } from '../api/AuthService'
import { isSiteSetUp, session } from './session'

/** Returns the address to open instead if the page can't work on the requested site. */
export function getRedirectForSite({ path, fullPath, matched, params }: RouteLocationNormalized): string | undefined {
  const firstSite = getFirstSite()
  const home = firstSite && `/site/${firstSite.id}`
  if (!path.startsWith('/site/')) return home && home + fullPath
  if (!matched.some(({ meta }) => meta.screen)) return home
  if (session.siteState !== 'fresh') return undefined

  const site = session.sites?.[String(params.siteId)]
  if (!site) return home
  const onboarding = `/site/${site.id}/get-started`
  return isSiteSetUp(site) || path === onboarding ? undefined : onboarding
}

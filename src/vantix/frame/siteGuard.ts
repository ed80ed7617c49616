import type { RouteLocationNormalized } from 'vue-router'
import { getFirstSite } from '../api/AuthService'
import { isSetUp, session } from './session'

/** Where the maintenance page goes instead of an address whose site it cannot work on; undefined to let it pass. */
export function getRedirectForSite({ path, fullPath, matched, params }: RouteLocationNormalized): string | undefined {
  const first = getFirstSite()
  const home = first && `/site/${first.id}`
  if (!path.startsWith('/site/')) return home && home + fullPath
  if (!matched.some(({ meta }) => meta.screen)) return home
  if (session.siteState !== 'fresh') return undefined

  const site = session.sites?.[String(params.siteId)]
  if (!site) return home
  const onboarding = `/site/${site.id}/get-started`
  return isSetUp(site) || path === onboarding ? undefined : onboarding
}

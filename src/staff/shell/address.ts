// The app has one address, #!/site/<id>/dashboard, and so no router. Its query names the tab, which a reload keeps.
import { withQuery } from '@/common/http/address'
import type { SiteId } from '@/common/session/sessionRecord'
import { getActiveSiteIdFromUrl, getFirstSite } from '@/vantix/api/AuthService'

export const getTabFromUrl = () => new URLSearchParams(location.hash.split('?')[1]).get('tab')

export function setUrl(siteId: SiteId, tab: string | null): void {
  history.replaceState(history.state, '', withQuery(`#!/site/${siteId}/dashboard`, { tab }))
}

/** Any address becomes the main screen's: of the site that it names, or else of the first linked site, if known. */
export function setSiteInUrl(siteId = getActiveSiteIdFromUrl() ?? getFirstSite()?.id): void {
  if (siteId) setUrl(siteId, getTabFromUrl())
}

import { shallowReactive } from 'vue'
import { readSession } from '@/common/session/session'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { storedLinkedSites, type LinkedSite } from '../api/AuthService'

interface Session {
  /** Undefined from the moment a sign-out begins. */
  user?: SessionRecord
  sites?: Record<string, LinkedSite>
  /** Until they are fresh, the sites are those of an earlier start, and a site missing from them may be a new one. */
  siteState: 'awaited' | 'fresh' | 'unavailable'
}

/** What is stored about the session, for views that follow it as the session start refreshes it. */
export const session = shallowReactive<Session>({
  user: readSession(),
  sites: storedLinkedSites.get(),
  siteState: 'awaited',
})

/** With a linked site, the page is on its way to it. */
export const isWaitingForSite = () => session.siteState === 'awaited' || Object.keys(session.sites ?? {}).length > 0

/** The site has been through the maintenance module's onboarding. */
export const isSetUp = (site?: LinkedSite) => Boolean(site?.ppm_site?.uuid && site.ppm_site.is_setup_vantix)

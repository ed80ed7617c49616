import { shallowReactive } from 'vue'
import { readSession } from '@/common/session/session'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { storedLinkedSites, type LinkedSite } from '../api/AuthService'

interface Session {
  /** Undefined as soon as a sign-out begins. */
  user?: SessionRecord
  sites?: Record<string, LinkedSite>
  /** Until this is "fresh", `sites` are the stored ones of an earlier page, so a new site may be missing. */
  siteState: 'awaited' | 'fresh' | 'unavailable'
}

/** The stored session as reactive data. Views are updated when the start of the page refreshes it. */
export const session = shallowReactive<Session>({
  user: readSession(),
  sites: storedLinkedSites.get(),
  siteState: 'awaited',
})

/** Also true if there is a linked site, because the page is about to open it. */
export const isWaitingForSite = () => session.siteState === 'awaited' || Object.keys(session.sites ?? {}).length > 0

/** Whether the onboarding of the maintenance module is complete for this site. */
export const isSiteSetUp = (site?: LinkedSite) => Boolean(site?.ppm_site?.uuid && site.ppm_site.is_setup_vantix)

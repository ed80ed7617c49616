import { shallowReactive } from 'vue'
import { readSession } from '@/common/session/session'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { storedLinkedSites, type LinkedSite } from '../api/AuthService'

interface Session {
  /** Undefined as soon as a sign-out begins. */
  user?: SessionRecord
  sites?: Record<string, LinkedSite>
  /** Until this is "fresh", `sites` contains the sites that an earlier page stored, so a new site may be missing. */
  siteListState: 'awaited' | 'fresh' | 'unavailable'
}

/** The stored session as reactive data, so that the views are updated when `startSession` refreshes it. */
export const session = shallowReactive<Session>({
  user: readSession(),
  sites: storedLinkedSites.get(),
  siteListState: 'awaited',
})

export const isSiteExpected = () => session.siteListState === 'awaited' || Object.keys(session.sites ?? {}).length > 0

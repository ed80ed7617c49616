import { findUser } from '@demo/accounts/people'
import { getLinkedSites } from '@demo/maintenance/sites'
import { setPageRequestSettings } from '@/common/http/request'
import type { Role } from '@/common/session/sessionRecord'
import { openAddress, demo, signIn } from '@/common/testing/harness'
import { storedLinkedSites } from '@/vantix/api/AuthService'
import { httpInterceptor } from '@/vantix/frame/httpInterceptor'
import { removeUnsentEntries } from '@/vantix/frame/unsent'

/** Signs in and opens a maintenance page. Call `await loadSite()` too if the test needs cached lists. */
export function signInOnSite(
  roleOrId: Role | number,
  { site = 12, ...changes }: { site?: number; permissions?: string[] } = {},
) {
  removeUnsentEntries()
  const user = signIn(roleOrId, changes)
  openAddress(`vantix/index.html#!/site/${site}/work-order`)
  setPageRequestSettings(httpInterceptor)
  storedLinkedSites.set(getLinkedSites(findUser(demo.site.users, roleOrId), demo.site))
  return user
}

import { findUser } from '@demo/accounts/people'
import { linkedSitesOf } from '@demo/maintenance/sites'
import { setPageRequestSettings } from '@/common/http/request'
import type { Role } from '@/common/session/sessionRecord'
import { openAddress, demo, signIn } from '@/common/testing/harness'
import { storedLinkedSites } from '@/vantix/api/AuthService'
import { httpInterceptor } from '@/vantix/frame/httpInterceptor'
import { removeUnsent } from '@/vantix/frame/unsent'

/** A maintenance page whose session start is over. Follow it with `await loadSite()` for the caches. */
export function onSite(who: Role | number, { site = 12, ...changes }: { site?: number; permissions?: string[] } = {}) {
  removeUnsent()
  const user = signIn(who, changes)
  openAddress(`vantix/index.html#!/site/${site}/work-order`)
  setPageRequestSettings(httpInterceptor)
  storedLinkedSites.set(linkedSitesOf(findUser(demo.site.users, who), demo.site))
  return user
}

import { findUser } from '@demo/accounts/people'
import { linkedSitesOf } from '@demo/maintenance/sites'
import { setPageRules } from '@/common/http/request'
import type { Role } from '@/common/session/sessionRecord'
import { atAddress, demo, signIn } from '@/common/testing/harness'
import { linkedSites } from '@/vantix/api/AuthService'
import { httpInterceptor } from '@/vantix/frame/httpInterceptor'
import { forgetUnsent } from '@/vantix/frame/unsent'

/** A maintenance page whose session start is over. Follow it with `await loadSite()` for the caches. */
export function onSite(who: Role | number, { site = 12, ...changes }: { site?: number; permissions?: string[] } = {}) {
  forgetUnsent()
  const user = signIn(who, changes)
  atAddress(`vantix/index.html#!/site/${site}/work-order`)
  setPageRules(httpInterceptor)
  linkedSites.set(linkedSitesOf(findUser(demo.site.users, who), demo.site))
  return user
}

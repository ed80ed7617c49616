import { replacePage, openSignIn } from '@/common/session/leave'
import { settings } from '@/common/settings'

/** For the phone app's start page, the host that the sign-in page was opened for, or the sign-in page. */
export function openSignInAfterSignOut(): void {
  const site = settings.RETURN_HOSTS.find((host) => encodeURIComponent(host) === localStorage.getItem('site'))
  if (settings.APP_TYPE === 'APP') replacePage('../index.html')
  else if (site) replacePage(`https://${site}`)
  else openSignIn()
}

import { replacePage, openSignIn } from '@/common/session/replacePage'
import { settings } from '@/common/settings'

/**
 * In the phone app, opens its start page. In a browser, opens the partner's site if the person came from there, and
 * otherwise the sign-in page.
 */
export function leaveAfterSignOut(): void {
  const returnHost = settings.RETURN_HOSTS.find((host) => encodeURIComponent(host) === localStorage.getItem('site'))
  if (settings.APP_TYPE === 'APP') replacePage('../index.html')
  else if (returnHost) replacePage(`https://${returnHost}`)
  else openSignIn()
}

import { replacePage, openSignIn } from '@/common/session/replacePage'
import { settings } from '@/common/settings'

/** Opens the start page of the phone app, the partner's host from which the person came, or the sign-in page. */
export function openSignInAfterSignOut(): void {
  const returnHost = settings.RETURN_HOSTS.find((host) => encodeURIComponent(host) === localStorage.getItem('site'))
  if (settings.APP_TYPE === 'APP') replacePage('../index.html')
  else if (returnHost) replacePage(`https://${returnHost}`)
  else openSignIn()
}

// A sign-in for phone apps. It ignores `APP_NAME` and asks the service whether a stored session is still valid. The
// rest is as on the standard page.
import { waitForDevice } from '@/common/phone/device'
import { getMainApp, getAppForRole } from '@/common/session/landing'
import { showDuring } from '../page'
import { checkStoredSession } from './checkStoredSession'
import type { SignInScript } from './signInScript'

export const secondScript: SignInScript = {
  prepare: requestCameraPermission,
  getLandingPage: (record, signInMethod) =>
    signInMethod === 'password' ? getAppForRole(record) : getMainApp(record, signInMethod === 'stored'),
  // Without a connection, the app still opens, like from the standard page.
  autoLogin: () => showDuring('login-initiating', checkStoredSession({ entersWithoutReply: true })),
}

async function requestCameraPermission(): Promise<void> {
  const permissions = (await waitForDevice())?.permissions
  const isGranted = await permissions?.requestCamera().catch(() => false)
  if (!isGranted) console.warn('Camera permission is not turned on')
}

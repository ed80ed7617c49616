// A sign-in for phone apps. It ignores `APP_NAME`, a setting that can limit the standard sign-in to technicians. It
// also asks the service whether a stored session is still valid.
import { waitForPhoneBridge } from '@/common/phone/device'
import { getMainAppPage, getPasswordLandingPage } from '@/common/session/landing'
import { showWhilePending } from '../page'
import { resumeSession } from './resumeSession'
import type { SignInScript } from './signInScript'

export const phoneAppSignIn: SignInScript = {
  prepare: requestCameraPermission,
  getLandingPage: (record, signInMethod) =>
    signInMethod === 'password' ? getPasswordLandingPage(record) : getMainAppPage(record, signInMethod === 'stored'),
  // Without a connection, the stored session still opens the app.
  autoLogin: () => showWhilePending('login-initiating', resumeSession({ entersAppWithoutReply: true })),
}

async function requestCameraPermission(): Promise<void> {
  const permissions = (await waitForPhoneBridge())?.permissions
  const isGranted = await permissions?.requestCamera().catch(() => false)
  if (!isGranted) console.warn('Camera permission is not turned on')
}

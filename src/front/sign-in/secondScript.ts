// The sign-in of phone apps that know no technician build. All else is as on the usual page.
import { waitForDevice } from '@/common/phone/device'
import { getMainApp, getAppForRole } from '@/common/session/landing'
import { showDuring } from '../page'
import { checkStoredSession } from './checkStoredSession'
import type { SignInScript } from './signInScript'

export const secondScript: SignInScript = {
  prepare: askForCamera,
  landing: (record, wayIn) => (wayIn === 'password' ? getAppForRole(record) : getMainApp(record, wayIn === 'stored')),
  // A phone without a connection still opens its app, as it does from the usual page.
  autoLogin: () => showDuring('login-initiating', checkStoredSession({ unchecked: true })),
}

async function askForCamera(): Promise<void> {
  const permissions = (await waitForDevice())?.permissions
  const isGranted = await permissions?.requestCamera().catch(() => false)
  if (!isGranted) console.warn('Camera permission is not turned on')
}

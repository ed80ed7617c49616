// The sign-in of phone apps that know no technician build. All else is as on the usual page.
import { deviceReady } from '@/common/phone/device'
import { mainApp, ownApp } from '@/common/session/landing'
import { whileShowing } from '../page'
import { checkStoredSession } from './checkStoredSession'
import type { SignInScript } from './signInScript'

export const secondScript: SignInScript = {
  prepare: askForCamera,
  landing: (record, wayIn) => (wayIn === 'password' ? ownApp(record) : mainApp(record, wayIn === 'stored')),
  // A phone without a connection still opens its app, as it does from the usual page.
  autoLogin: () => whileShowing('login-initiating', checkStoredSession({ unchecked: true })),
}

async function askForCamera(): Promise<void> {
  const permissions = (await deviceReady())?.permissions
  const isGranted = await permissions?.requestCamera().catch(() => false)
  if (!isGranted) console.warn('Camera permission is not turned on')
}

// The start page inside the phone app: push messages and the back button.
import type { PushNotification } from '@/common/phone/bridge'
import { onDeviceEvent } from '@/common/phone/device'
import { getPushIds, startPush } from '@/common/phone/push'

interface NotificationReceiver {
  /** "AUDIO" marks one that arrived while the app was open. */
  openNotification(handOver: { notification: PushNotification }, sound?: 'AUDIO'): unknown
}

/** The sign-in page has nothing to show a notification in. The failure ends in the console. */
const NO_SCREEN: NotificationReceiver = {
  openNotification() {
    throw new Error('This page shows no notifications.')
  },
}

export async function startPhoneSupport(screen = NO_SCREEN): Promise<void> {
  // While this listens, the back button neither leaves the page nor closes the app.
  onDeviceEvent('backbutton', stopCamera)
  await startPush({
    received: (notification) => screen.openNotification({ notification }, 'AUDIO'),
    opened: (event) => screen.openNotification({ notification: event.notification ?? event }),
  })
  console.debug('Known to the push service:', Boolean(await getPushIds()))
}

/** A preview that is not running refuses to stop. */
export const stopCamera = () => window.phoneBridge?.preview?.stop().catch(() => {})

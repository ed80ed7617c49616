// Push messages and the back button on the start page of the phone app.
import type { PushNotification } from '@/common/phone/bridge'
import { onDeviceEvent } from '@/common/phone/device'
import { getPushIds, startPushNotifications } from '@/common/phone/push'

interface NotificationReceiver {
  /** `sound` is "AUDIO" if the notification arrived while the app was open. */
  openNotification(handOver: { notification: PushNotification }, sound?: 'AUDIO'): unknown
}

/** The sign-in page can't show notifications, so they only cause an error in the console. */
const FAILING_NOTIFICATION_RECEIVER: NotificationReceiver = {
  openNotification() {
    throw new Error('This page shows no notifications.')
  },
}

export async function startPhoneFeatures(receiver = FAILING_NOTIFICATION_RECEIVER): Promise<void> {
  // The back button only stops the camera. Without a listener, the button would leave the page or close the app.
  onDeviceEvent('backbutton', stopCamera)
  await startPushNotifications({
    onReceived: (notification) => receiver.openNotification({ notification }, 'AUDIO'),
    onOpened: (event) => receiver.openNotification({ notification: event.notification ?? event }),
  })
  console.debug('Known to the push service:', Boolean(await getPushIds()))
}

/** `stop` rejects if the preview isn't running. That is no problem, so the error is ignored. */
export const stopCamera = () => window.phoneBridge?.preview?.stop().catch(() => {})

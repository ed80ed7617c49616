// The push service on a phone. Browsers have webPush.ts.
import { settings } from '../settings'
import type { OpenedNotification, PushNotification } from './bridge'
import { waitForDevice } from './device'

export interface PushHandlers {
  /** A notification arrived while the app is open. */
  received?: (notification: PushNotification) => unknown
  /** The person opened one from the phone's list. */
  opened?: (opened: OpenedNotification) => unknown
}

/** Sets the service up as soon as the device is ready, and asks the person to allow notifications. Once a page. */
export async function startPush({ received, opened }: PushHandlers = {}): Promise<void> {
  const push = (await waitForDevice())?.push
  if (!push) return
  push.setAppId(settings.APP_ONE_SINAL_ID)
  push.onReceived(guarded(received))
  push.onOpened(guarded(opened))
  await push.promptForPermission().catch(console.warn)
}

/** What registers this device with the main API; undefined where there is no push plug-in. */
export const getPushIds = async () => (await waitForDevice())?.push?.getIds()

/** A handler that fails only loses its notification: the error is logged, and the page goes on. */
function guarded<T>(handler?: (value: T) => unknown) {
  return async (value: T) => {
    try {
      await handler?.(value)
    } catch (error) {
      console.error('error in displaying particular view in app', error)
    }
  }
}

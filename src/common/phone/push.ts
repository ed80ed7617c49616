// Push messages on a phone. For browsers, see webPush.ts.
import { settings } from '../settings'
import type { OpenedNotification, PushNotification } from './bridge'
import { waitForPhoneBridge } from './device'

export interface PushHandlers {
  /** A notification arrived while the app is open. */
  onReceived?: (notification: PushNotification) => unknown
  /** The person opened a notification from the phone's list. */
  onOpened?: (opened: OpenedNotification) => unknown
}

/** Starts push messages and asks the person to allow notifications. Call it only once on each page. */
export async function startPushNotifications({ onReceived, onOpened }: PushHandlers = {}): Promise<void> {
  const push = (await waitForPhoneBridge())?.push
  if (!push) return
  push.setAppId(settings.APP_ONE_SINAL_ID)
  push.onReceived(withErrorsLogged(onReceived))
  push.onOpened(withErrorsLogged(onOpened))
  await push.promptForPermission().catch(console.warn)
}

/** Returns the ids that register this device with the main API, or undefined if there is no push plug-in. */
export const getPushIds = async () => (await waitForPhoneBridge())?.push?.getIds()

/** An error in a handler is only logged, so that the page continues to work. The notification is lost. */
function withErrorsLogged<T>(handler?: (value: T) => unknown) {
  return async (value: T) => {
    try {
      await handler?.(value)
    } catch (error) {
      console.error('error in displaying particular view in app', error)
    }
  }
}

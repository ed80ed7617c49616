// Push messages in a browser, through the push service's script. For phones, see push.ts.
import { settings } from '../settings'
import { loadScript } from './loadScript'

export interface PushSdk {
  init(options: {
    appId: string
    autoResubscribe: boolean
    autoRegister: boolean
    notifyButton: { enable: boolean }
  }): Promise<unknown>
  showNativePrompt(): Promise<unknown>
  /** Returns the id by which the push service knows this browser, or nothing if the browser has no subscription yet. */
  getUserId(): Promise<string | null | undefined>
  on(event: 'notificationDisplay' | 'notificationDismiss', listener: (event: unknown) => void): void
  addListenerForNotificationOpened(listener: (event: unknown) => void): void
  isPushNotificationsEnabled(): Promise<boolean>
  isOptedOut(): Promise<boolean>
}

declare global {
  interface Window {
    /** A list of functions until the push service's script has loaded. The script runs them and replaces the list. */
    OneSignal?: { push(work: () => void): unknown }
  }
}

/**
 * Runs the task as soon as the script of the push service has loaded. The first call loads the script. Without an
 * application id in the settings, nothing is loaded and the task never runs. Errors are only logged.
 */
export function runWithPushSdk(task: (sdk: PushSdk) => unknown): void {
  if (!window.OneSignal) {
    if (!settings.APP_ONE_SINAL_ID) return
    window.OneSignal = [] as (() => void)[]
    loadScript(settings.PUSH_SDK_URL).catch(console.warn)
  }
  const runTask = async () => task(window.OneSignal as unknown as PushSdk)
  window.OneSignal.push(() => void runTask().catch(console.warn))
}

export const getNotificationPermission = () => window.Notification?.permission as NotificationPermission | undefined

export const requestNotificationPermission = async (): Promise<NotificationPermission | undefined> =>
  window.Notification?.requestPermission()

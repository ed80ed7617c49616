// The push service in a browser, through its web SDK. Phones have push.ts.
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
  /** What the service knows this browser by; nothing until it is subscribed. */
  getUserId(): Promise<string | null | undefined>
  on(event: 'notificationDisplay' | 'notificationDismiss', listener: (event: unknown) => void): void
  addListenerForNotificationOpened(listener: (event: unknown) => void): void
  isPushNotificationsEnabled(): Promise<boolean>
  isOptedOut(): Promise<boolean>
}

declare global {
  interface Window {
    /** A queue of functions at first. The SDK runs them when it arrives, and replaces the queue. */
    OneSignal?: { push(work: () => void): unknown }
  }
}

/**
 * Runs once the SDK is there, which the first call fetches. A deployment without an application id has no push
 * service: nothing is fetched and nothing runs. Failures go to the console only.
 */
export function runWithPushSdk(work: (sdk: PushSdk) => unknown): void {
  if (!window.OneSignal) {
    if (!settings.APP_ONE_SINAL_ID) return
    window.OneSignal = [] as (() => void)[]
    loadScript(settings.PUSH_SDK_URL).catch(console.warn)
  }
  const run = async () => work(window.OneSignal as unknown as PushSdk)
  window.OneSignal.push(() => void run().catch(console.warn))
}

/** The browser's permission; undefined where it offers no notifications. */
export const getNotificationPermission = () => window.Notification?.permission as NotificationPermission | undefined

export const askNotificationPermission = async (): Promise<NotificationPermission | undefined> =>
  window.Notification?.requestPermission()

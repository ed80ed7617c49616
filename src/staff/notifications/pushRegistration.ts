// Registers this browser for push messages, at the push service and at the main API. Failures are only logged.
import { hasNoError, getReplyMessage } from '@/common/http/reply'
import { runWithPushSdk, type PushSdk } from '@/common/phone/webPush'
import { readSession } from '@/common/session/session'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'

const FRAME_ID = 'push-frame'

const getMainWebOrigin = () => `https://${settings.MAIN_WEB_HOST}`

/** Only pages on `MAIN_WEB_HOST` can subscribe to push messages. Always false if no push service is set up. */
export const isMainWebHost = () =>
  Boolean(settings.APP_ONE_SINAL_ID) && [location.host, ''].includes(settings.MAIN_WEB_HOST)

export function registerForPush(): void {
  const user = readSession()
  if (!user || !settings.APP_ONE_SINAL_ID) return
  if (isMainWebHost()) runWithPushSdk((sdk) => subscribeToPush(sdk, user))
  else loadMainHostFrame()
}

async function subscribeToPush(sdk: PushSdk, user: SessionRecord): Promise<void> {
  const options = { autoResubscribe: true, autoRegister: true, notifyButton: { enable: true } }
  await sdk.init({ appId: settings.APP_ONE_SINAL_ID, ...options }).catch(console.warn)
  await sdk.showNativePrompt().catch(console.warn)
  const deviceId = await sdk.getUserId()
  if (deviceId) await registerDevice(deviceId, user).catch(console.warn)

  sdk.on('notificationDisplay', capturePnEvent)
  sdk.on('notificationDismiss', capturePnEvent)
  sdk.addListenerForNotificationOpened(capturePnEvent)
  const [isEnabled, isOptedOut] = await Promise.all([sdk.isPushNotificationsEnabled(), sdk.isOptedOut()])
  if (!(isEnabled && isOptedOut)) await sdk.showNativePrompt()
}

const capturePnEvent = (event: unknown) => console.info('Push message', event)

/**
 * Uses `fetch`, not `request`. `request` would add the session a second time, because the form already contains it. It
 * would also show the reply as a message.
 */
async function registerDevice(device_id: string, { desktop_id, api_token, id }: SessionRecord): Promise<void> {
  const body = new URLSearchParams({
    desktop_id: desktop_id ?? '',
    device_id,
    appId: settings.APP_ONE_SINAL_ID,
    'api-token': api_token,
    'user-id': String(id),
  })
  const response = await fetch(`${settings.SERVER_URL}webappregistered`, { method: 'POST', body })
  const reply: unknown = await response.json()
  if (!response.ok || !hasNoError(reply))
    throw new Error(`The push registration failed. ${getReplyMessage(reply) ?? ''}`)
}

/** Opens a hidden page of the main host. It posts whether the browser has subscribed to push messages on that host. */
function loadMainHostFrame(): void {
  addEventListener('message', onMainHostMessage)
  document.getElementById(FRAME_ID)?.remove()
  const frame = { id: FRAME_ID, hidden: true, src: `${getMainWebOrigin()}/iframe.html` }
  document.body.append(Object.assign(document.createElement('iframe'), frame))
}

function onMainHostMessage({ origin, data }: MessageEvent): void {
  if (origin === getMainWebOrigin() && data === false) runWithPushSdk((sdk) => sdk.showNativePrompt())
}

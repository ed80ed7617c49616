// A phone and a push service for tests. Functions such as `scanTag` do what a person or a service would do.
import { vi } from 'vitest'
import { waitOneTurn } from '@/common/testing/harness'
import type * as Bridge from '../bridge'
import type { PushSdk } from '../webPush'

/** The picture that the camera plug-ins return. It isn't a real JPEG, because no test decodes it. */
export const PHONE_PICTURE = btoa('a picture')

/** Runs the test as if in the phone app: `const phone = fakePhone(); await phone.emit('resume')`. */
export function fakePhone() {
  const listeners = new Set<{ event: string; listener: (value: never) => void }>()
  function addListener(event: string, listener: (value: never) => void) {
    const entry = { event, listener }
    listeners.add(entry)
    return () => void listeners.delete(entry)
  }
  async function callListeners(event: string, value?: unknown) {
    await waitOneTurn()
    for (const entry of [...listeners]) if (entry.event === event) entry.listener(value as never)
    await waitOneTurn()
  }

  const bridge = {
    ready: vi.fn(async () => {}),
    on: addListener,
    exitApp: vi.fn(),
    connectionType: vi.fn(() => 'wifi'),
    hideSplash: vi.fn(),
    toast: vi.fn(),
    alert: vi.fn(),
    camera: { takePicture: vi.fn(async () => PHONE_PICTURE) },
    preview: {
      start: vi.fn(async () => {}),
      takePicture: vi.fn(async () => PHONE_PICTURE),
      switchCamera: vi.fn(async () => {}),
      setFlashMode: vi.fn(async () => {}),
      stop: vi.fn(async () => {}),
    },
    permissions: { requestCamera: vi.fn(async () => true) },
    scanner: { scan: vi.fn(async () => '') },
    nfc: {
      state: vi.fn<Bridge.NfcPlugin['state']>(async () => 'ENABLED'),
      onTag: async (listener) => addListener('tag', listener),
      showSettings: vi.fn(),
    },
    push: {
      setAppId: vi.fn(),
      onReceived: (handler) => void addListener('received', handler),
      onOpened: (handler) => void addListener('opened', handler),
      promptForPermission: vi.fn(async () => true),
      getIds: vi.fn(async () => ({ userId: 'phone-1', pushToken: 'token-1' })),
    },
  } satisfies Bridge.PhoneBridge
  vi.stubGlobal('phoneBridge', bridge)

  return {
    ...bridge,
    emit: (event: Bridge.DeviceEvent) => callListeners(event),
    scanTag: (id: readonly number[]) => callListeners('tag', id),
    receivePush: (notification: Bridge.PushNotification) => callListeners('received', notification),
    openPush: (opened: Bridge.OpenedNotification) => callListeners('opened', opened),
  }
}

/** A push service that has loaded. The browser has a subscription with the id "browser-1". */
export function fakePushSdk() {
  const sdk = {
    init: vi.fn(async () => {}),
    showNativePrompt: vi.fn(async () => {}),
    getUserId: vi.fn<PushSdk['getUserId']>(async () => 'browser-1'),
    on: vi.fn(),
    addListenerForNotificationOpened: vi.fn(),
    isPushNotificationsEnabled: vi.fn(async () => true),
    isOptedOut: vi.fn(async () => false),
  } satisfies PushSdk
  vi.stubGlobal('OneSignal', { ...sdk, push: (work: () => void) => work() })
  return sdk
}

/** Tests can't draw pictures. So each picture becomes a text with its size, type and quality. */
export function drawPicturesAsText() {
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ fillRect() {}, drawImage() {} } as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockImplementation(function (this: HTMLCanvasElement, ...how) {
    return `${this.width}x${this.height} ${how.join(' ')}`.trim()
  })
}

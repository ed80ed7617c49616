// A phone and a push SDK for tests. Every call is a spy; the rest of the result plays the person and the services.
import { vi } from 'vitest'
import { waitOneTurn } from '@/common/testing/harness'
import type * as Bridge from '../bridge'
import type { PushSdk } from '../webPush'

/** A JPEG as the plug-ins give it. Nothing in a test decodes it. */
export const PHONE_PICTURE = btoa('a picture')

/** Puts the page into a phone's web view for this test: `const phone = fakePhone(); await phone.emit('resume')`. */
export function fakePhone() {
  const listeners = new Set<{ event: string; listener: (value: never) => void }>()
  function listen(event: string, listener: (value: never) => void) {
    const entry = { event, listener }
    listeners.add(entry)
    return () => void listeners.delete(entry)
  }
  async function emit(event: string, value?: unknown) {
    await waitOneTurn()
    for (const entry of [...listeners]) if (entry.event === event) entry.listener(value as never)
    await waitOneTurn()
  }

  const bridge = {
    ready: vi.fn(async () => {}),
    on: listen,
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
      onTag: async (listener) => listen('tag', listener),
      showSettings: vi.fn(),
    },
    push: {
      setAppId: vi.fn(),
      onReceived: (handler) => void listen('received', handler),
      onOpened: (handler) => void listen('opened', handler),
      promptForPermission: vi.fn(async () => true),
      getIds: vi.fn(async () => ({ userId: 'phone-1', pushToken: 'token-1' })),
    },
  } satisfies Bridge.PhoneBridge
  vi.stubGlobal('phoneBridge', bridge)

  return {
    ...bridge,
    emit: (event: Bridge.DeviceEvent) => emit(event),
    holdTag: (id: readonly number[]) => emit('tag', id),
    receivePush: (notification: Bridge.PushNotification) => emit('received', notification),
    openPush: (opened: Bridge.OpenedNotification) => emit('opened', opened),
  }
}

/** A push SDK that has loaded, in a browser that is subscribed as "browser-1". */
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

/** The test's page draws nothing, so a picture only tells its size and quality. */
export function describePictures() {
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ fillRect() {}, drawImage() {} } as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockImplementation(function (this: HTMLCanvasElement, ...how) {
    return `${this.width}x${this.height} ${how.join(' ')}`.trim()
  })
}

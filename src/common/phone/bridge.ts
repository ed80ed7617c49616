// What the phone's web view offers a page. The phone app puts `phone-bridge.js` beside `settings.js`, and that script
// sets `window.phoneBridge`. Screens use the other files of this folder, which also know what to do in a browser.

declare global {
  interface Window {
    phoneBridge?: PhoneBridge
  }
}

export interface PhoneBridge {
  /** Resolves once the plug-ins can be called, however late it is asked. */
  ready(): Promise<void>
  /** Listens until the returned function is called. While somebody listens, the back button does not navigate. */
  on(event: DeviceEvent, listener: () => void): () => void
  exitApp(): void
  /** "none" without a connection. */
  connectionType(): string
  hideSplash(): void
  toast(options: { message: string; duration: ToastDuration; position: 'bottom'; raisedBy: number }): void
  alert(options: { message: string; title: string; button: string }): void

  // A phone app is built with the plug-ins that it needs, so any of these may be missing.
  camera?: CameraPlugin
  preview?: PreviewPlugin
  scanner?: ScannerPlugin
  nfc?: NfcPlugin
  push?: PushPlugin
  permissions?: PermissionsPlugin
  browser?: BrowserPlugin
  // The older phone app has these two in place of `push`.
  database?: DatabasePlugin
  olderPush?: OlderPushPlugin
}

/** "pushstored": the older phone app has written a push message into its database. */
export type DeviceEvent = 'backbutton' | 'resume' | 'online' | 'offline' | 'pushstored'

/** A word, or milliseconds. */
export type ToastDuration = 'short' | 'long' | number

/** The phone's own camera app. Pictures are JPEGs as base64; it rejects with a message, also when cancelled. */
interface CameraPlugin {
  takePicture(options: { quality: number }): Promise<string>
}

export type FlashMode = 'AUTO' | 'ON' | 'OFF'

/** A live picture that the phone draws above the page. */
export interface PreviewPlugin {
  start(options: {
    x: number
    y: number
    width: number
    height: number
    /** Left out: the device's default. */
    camera?: 'back' | 'front'
    abovePage: boolean
    draggable: boolean
    tapToTake: boolean
  }): Promise<void>
  takePicture(options: { quality: number }): Promise<string>
  switchCamera(): Promise<void>
  setFlashMode(mode: FlashMode): Promise<void>
  stop(): Promise<void>
}

interface ScannerPlugin {
  /** The decoded text; empty when cancelled. */
  scan(): Promise<string>
}

export interface NfcPlugin {
  state(): Promise<'ENABLED' | 'NFC_DISABLED' | 'NO_NFC'>
  /** Tells the id of each NDEF tag, until the function that it answers is called. */
  onTag(listener: (id: readonly number[]) => void): Promise<() => void>
  showSettings(): void
}

interface PushPlugin {
  setAppId(id: string): void
  /** A notification arrives while the app is open. */
  onReceived(handler: (notification: PushNotification) => void): void
  onOpened(handler: (opened: OpenedNotification) => void): void
  promptForPermission(): Promise<boolean>
  /** Whatever the push service knows this device by. The main API reads it; the client only hands it on. */
  getIds(): Promise<Record<string, unknown>>
}

interface PermissionsPlugin {
  /** Whether the app may use the camera, after asking the person if need be. */
  requestCamera(): Promise<boolean>
}

interface BrowserPlugin {
  /** Shows a page above the app. Resolves when the person has closed it. */
  open(address: string, target: '_blank', options: string): Promise<void>
}

interface DatabasePlugin {
  /** An SQLite file at the phone's default place. */
  open(name: string): Promise<Database>
}

export interface Database {
  /** Runs one statement with its "?" filled from `values`, and answers its rows. */
  run(statement: string, values?: (string | number)[]): Promise<unknown[]>
}

export interface OlderPushPlugin {
  initialize(apiKey: string, secretKey: string): void
  setLoggedInUser(userName: string): void
  storeDeviceToken(userName: string, deviceToken: string, deviceType: 'ANDROID'): Promise<unknown>
  deleteDeviceToken(userName: string, deviceToken: string): Promise<unknown>
}

export interface PushNotification {
  payload?: {
    body?: string
    additionalData?: { data?: { type?: 'COMPLAINT' | 'VISIT' | 'STAFF'; id?: number | string } }
  }
}

export interface OpenedNotification {
  notification: PushNotification
  /** Null for one that arrived while the app was open. Type 1 is a button of the notification, named by `actionID`. */
  action: { type: number; actionID?: string } | null
}

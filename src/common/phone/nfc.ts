import { LANG } from '../language/texts'
import type { PhoneBridge } from './bridge'
import { onDeviceReady } from './device'

/**
 * Calls the listener with the id of each tag that the person holds to the phone, as hexadecimal text. The returned
 * function stops this. If NFC is switched off, the phone's settings open. If the phone has no NFC, a message says so.
 * Browsers can't read tags.
 */
export function listenForNfcTags(listener: (tagId: string) => void): () => void {
  let stopPromise: Promise<void | (() => void)> | undefined
  const cancelWaiting = onDeviceReady(
    (phone) => (stopPromise = startListeningForNfcTags(phone, listener).catch(console.warn)),
  )
  return () => {
    cancelWaiting()
    void stopPromise?.then((stop) => stop?.())
  }
}

async function startListeningForNfcTags(phone: PhoneBridge, listener: (tagId: string) => void) {
  if (!phone.nfc) return
  const state = await phone.nfc.state()
  if (state === 'NO_NFC') return phone.alert({ message: LANG.CANNOT_SCAN_NFC, title: LANG.NO_NFC, button: LANG.OK })
  if (state === 'NFC_DISABLED') phone.nfc.showSettings()
  // Listen even if NFC is off, so that tags work as soon as the person has switched it on.
  return phone.nfc.onTag((id) => listener(toHex(id)))
}

/** Android sends signed bytes, so -1 means 255. */
const toHex = (bytes: readonly number[]) => bytes.map((byte) => (byte & 0xff).toString(16).padStart(2, '0')).join('')

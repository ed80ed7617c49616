import { LANG } from '../language/texts'
import type { PhoneBridge } from './bridge'
import { onDeviceReady } from './device'

/**
 * Tells the id of each tag that is held to the phone, as hexadecimal text, until the returned function is called.
 * Where NFC is switched off its settings open, and a phone without it says so. A browser reads no tags.
 */
export function listenForTags(listener: (tagId: string) => void): () => void {
  let listening: Promise<void | (() => void)> | undefined
  const callOff = onDeviceReady((phone) => (listening = listen(phone, listener).catch(console.warn)))
  return () => {
    callOff()
    void listening?.then((stop) => stop?.())
  }
}

async function listen(phone: PhoneBridge, listener: (tagId: string) => void) {
  if (!phone.nfc) return
  const state = await phone.nfc.state()
  if (state === 'NO_NFC') return phone.alert({ message: LANG.CANNOT_SCAN_NFC, title: LANG.NO_NFC, button: LANG.OK })
  if (state === 'NFC_DISABLED') phone.nfc.showSettings()
  // Listening all the same lets tags work as soon as the person is back from switching NFC on.
  return phone.nfc.onTag((id) => listener(toHex(id)))
}

/** Android's bytes are signed. */
const toHex = (bytes: readonly number[]) => bytes.map((byte) => (byte & 0xff).toString(16).padStart(2, '0')).join('')

import { waitForDevice } from './device'

/**
 * Reads one QR code: with the phone's scanner, which covers the page, or else with the browser's camera, shown in the
 * video element. Empty when cancelled or called off. Rejects when the browser's camera cannot be opened.
 */
export async function scanCode(video: () => HTMLVideoElement, calledOff: AbortSignal): Promise<string> {
  const scanner = (await waitForDevice())?.scanner
  if (calledOff.aborted) return ''
  if (scanner) return scanner.scan().catch(() => '')
  const { decodeQr } = await import('./decodeQr')
  return decodeQr(video(), calledOff)
}

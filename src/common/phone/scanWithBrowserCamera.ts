import QrScanner from 'qr-scanner'
import { BrowserCamera } from './BrowserCamera'

const FRAME_DELAY_MS = 100

/** The longest side of a scanned picture in pixels: enough to read a printed label, and fast on a slow phone. */
const MAX_SCANNED_SIDE = 600

/**
 * Shows the browser's camera in the video element until it finds a QR code, and returns the code's text. Returns an
 * empty text if the signal cancels the scan. Rejects if the camera can't be opened. The camera is always turned off at
 * the end.
 */
export async function scanWithBrowserCamera(video: HTMLVideoElement, cancelSignal: AbortSignal): Promise<string> {
  const camera = new BrowserCamera(video, { width: { ideal: 1280 } })
  cancelSignal.addEventListener('abort', () => camera.stop())
  const qrEngine = await QrScanner.createQrEngine()
  const canvas = document.createElement('canvas')
  canvas.getContext('2d', { alpha: false, willReadFrequently: true }) // The first call sets the canvas options.
  try {
    if (!cancelSignal.aborted) await camera.start()
    while (!cancelSignal.aborted) {
      // The scanner rejects every frame without a code.
      const qrCode = await QrScanner.scanImage(video, { qrEngine, canvas, scanRegion: getMiddleSquare(video) }).catch(
        () => {},
      )
      if (qrCode?.data) return qrCode.data
      await new Promise((resolve) => setTimeout(resolve, FRAME_DELAY_MS))
    }
    return ''
  } finally {
    camera.stop()
    if (qrEngine instanceof Worker) qrEngine.terminate()
  }
}

function getMiddleSquare({ videoWidth, videoHeight }: HTMLVideoElement): QrScanner.ScanRegion {
  const side = Math.min(videoWidth, videoHeight)
  const scannedSide = Math.min(side, MAX_SCANNED_SIDE)
  const [x, y] = [(videoWidth - side) / 2, (videoHeight - side) / 2]
  return { x, y, width: side, height: side, downScaledWidth: scannedSide, downScaledHeight: scannedSide }
}

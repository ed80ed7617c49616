import QrScanner from 'qr-scanner'
import { BrowserCamera } from './BrowserCamera'

const PAUSE_BETWEEN_FRAMES = 100

/** Enough for a label, and quick to search on a slow phone. */
const SEARCHED_SIDE = 600

/**
 * Shows the browser's camera in the video element until it sees a QR code, and answers its text; nothing when it was
 * called off. Rejects when the camera cannot be opened. The camera is released either way.
 */
export async function decodeQr(video: HTMLVideoElement, calledOff: AbortSignal): Promise<string> {
  const camera = new BrowserCamera(video, { width: { ideal: 1280 } })
  calledOff.addEventListener('abort', () => camera.stop())
  const qrEngine = await QrScanner.createQrEngine()
  const canvas = document.createElement('canvas')
  canvas.getContext('2d', { alpha: false, willReadFrequently: true }) // The first call decides how a canvas is kept.
  try {
    if (!calledOff.aborted) await camera.start()
    while (!calledOff.aborted) {
      // The scanner rejects for every frame that holds no code.
      const found = await QrScanner.scanImage(video, { qrEngine, canvas, scanRegion: middleOf(video) }).catch(() => {})
      if (found?.data) return found.data
      await new Promise((next) => setTimeout(next, PAUSE_BETWEEN_FRAMES))
    }
    return ''
  } finally {
    camera.stop()
    if (qrEngine instanceof Worker) qrEngine.terminate()
  }
}

function middleOf({ videoWidth, videoHeight }: HTMLVideoElement): QrScanner.ScanRegion {
  const side = Math.min(videoWidth, videoHeight)
  const searched = Math.min(side, SEARCHED_SIDE)
  const [x, y] = [(videoWidth - side) / 2, (videoHeight - side) / 2]
  return { x, y, width: side, height: side, downScaledWidth: searched, downScaledHeight: searched }
}

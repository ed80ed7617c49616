import type { FlashMode, PreviewPlugin } from './bridge'
import type { Camera } from './Camera'
import { base64ToJpegUrl, loadPicture, pictureToJpegUrl } from './jpeg'

/** The order in which the flash button changes the mode. */
const FLASH_MODES: readonly FlashMode[] = ['AUTO', 'ON', 'OFF']
const FLASH_KEY = 'flash'

/** The preview leaves this space free, in pixels: for the status bar above, and for the dialog's buttons below. */
const SPACE_ABOVE = 28
const SPACE_BELOW = 150

export const getCameraPreviewOptions = () => ({
  x: 0,
  y: SPACE_ABOVE,
  width: screen.width,
  height: screen.height - SPACE_ABOVE - SPACE_BELOW,
  abovePage: true,
  draggable: false,
  tapToTake: false,
})

/** Returns undefined if the person has never chosen a mode. In that case, the phone uses its own setting. */
export const readFlashMode = () => FLASH_MODES.find((mode) => mode === localStorage.getItem(FLASH_KEY))

export const storeFlashMode = (mode: FlashMode) => localStorage.setItem(FLASH_KEY, mode)

/** Converts a picture from a camera plug-in to a data URL, at 30 % of its size. */
export async function scaleDownPicture(base64: string): Promise<string> {
  const picture = await loadPicture(base64ToJpegUrl(base64))
  return pictureToJpegUrl(
    picture,
    { width: Math.floor(picture.width * 0.3), height: Math.floor(picture.height * 0.3) },
    0.7,
  )
}

/** Uses the phone's live camera picture. The phone draws it above the page. */
export class PreviewCamera implements Camera {
  flashMode = readFlashMode()
  private startPromise?: Promise<void>
  private flashTimer?: ReturnType<typeof setInterval>

  constructor(private readonly preview: PreviewPlugin) {}

  start(): Promise<void> {
    // The mode is sent every second, because it has no effect before the camera runs, and switching cameras resets it.
    this.flashTimer = setInterval(() => this.sendFlashMode(), 1000)
    this.startPromise = this.preview.start({ ...getCameraPreviewOptions(), camera: 'back' })
    return this.startPromise
  }

  switchCamera(): Promise<void> {
    return this.preview.switchCamera()
  }

  async takePicture(): Promise<string> {
    return scaleDownPicture(await this.preview.takePicture({ quality: 85 }))
  }

  switchFlashMode(): void {
    this.flashMode = FLASH_MODES[this.flashMode ? (FLASH_MODES.indexOf(this.flashMode) + 1) % FLASH_MODES.length : 0]!
    storeFlashMode(this.flashMode)
    this.sendFlashMode()
  }

  stop(): void {
    clearInterval(this.flashTimer)
    // Wait until the preview has started. Otherwise it would appear after `stop()` and cover the page permanently.
    this.startPromise?.then(() => this.preview.stop()).catch(console.warn)
    this.startPromise = undefined
  }

  private sendFlashMode(): void {
    // Front cameras have no flash and reject the call.
    if (this.flashMode) this.preview.setFlashMode(this.flashMode).catch(() => {})
  }
}

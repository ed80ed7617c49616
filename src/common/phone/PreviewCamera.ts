import type { FlashMode, PreviewPlugin } from './bridge'
import type { Camera } from './Camera'
import { toJpegAddress, loadPicture, toJpeg } from './jpeg'

/** In the order in which the flash control goes round. */
const FLASH_MODES: readonly FlashMode[] = ['AUTO', 'ON', 'OFF']
const FLASH_KEY = 'flash'

/** What the preview leaves free of the screen: the status bar, and room for the dialog's controls. */
const ABOVE = 28
const BELOW = 150

export const getPreviewArea = () => ({
  x: 0,
  y: ABOVE,
  width: screen.width,
  height: screen.height - ABOVE - BELOW,
  abovePage: true,
  draggable: false,
  tapToTake: false,
})

/** Undefined until somebody chooses one: the phone's own setting holds. */
export const readFlashMode = () => FLASH_MODES.find((mode) => mode === localStorage.getItem(FLASH_KEY))

export const storeFlashMode = (mode: FlashMode) => localStorage.setItem(FLASH_KEY, mode)

/** A plug-in's picture at 30 % of its size, as a data URL. */
export async function scaleDownPicture(base64: string): Promise<string> {
  const picture = await loadPicture(toJpegAddress(base64))
  return toJpeg(picture, { width: Math.floor(picture.width * 0.3), height: Math.floor(picture.height * 0.3) }, 0.7)
}

/** The phone's live picture, which it draws above the page. */
export class PreviewCamera implements Camera {
  flash = readFlashMode()
  private started?: Promise<void>
  private flashTimer?: ReturnType<typeof setInterval>

  constructor(private readonly preview: PreviewPlugin) {}

  start(): Promise<void> {
    // The flash can be set only once the camera runs, and a switch of cameras forgets it.
    this.flashTimer = setInterval(() => this.setFlashMode(), 1000)
    this.started = this.preview.start({ ...getPreviewArea(), camera: 'back' })
    return this.started
  }

  switchCamera(): Promise<void> {
    return this.preview.switchCamera()
  }

  async takePicture(): Promise<string> {
    return scaleDownPicture(await this.preview.takePicture({ quality: 85 }))
  }

  nextFlashMode(): void {
    this.flash = FLASH_MODES[this.flash ? (FLASH_MODES.indexOf(this.flash) + 1) % FLASH_MODES.length : 0]!
    storeFlashMode(this.flash)
    this.setFlashMode()
  }

  stop(): void {
    clearInterval(this.flashTimer)
    // A preview that is still starting would come up after its stop, and cover the page for good.
    this.started?.then(() => this.preview.stop()).catch(console.warn)
    this.started = undefined
  }

  private setFlashMode(): void {
    // Front cameras have no flash and refuse.
    if (this.flash) this.preview.setFlashMode(this.flash).catch(() => {})
  }
}

import { LANG } from '@/common/language/texts'
import type { Camera } from '@/common/phone/Camera'
import { findCamera } from '@/common/phone/findCamera'
import { PreviewCamera } from '@/common/phone/PreviewCamera'
import { Controller } from '@/common/screen/Controller'

/** As long as a double tap takes. Its second half would else hit what lies below the shutter: a tab of the page. */
const DOUBLE_TAP = 350

export class CameraController extends Controller {
  /** The camera is starting, switching or taking a picture. */
  working = true
  problem = ''
  private camera?: Camera
  private closed = false

  constructor(
    private readonly video: () => HTMLVideoElement,
    private readonly ok: (picture?: string) => void,
  ) {
    super()
  }

  override start(): void {
    this.onEnd(this.release)
    void this.attempt(LANG.CAMERA_NOT_OPENED, async () => {
      this.camera = await findCamera(this.video)
      if (!this.closed) await this.camera.start()
    })
  }

  /** Only the phone's preview has a flash. */
  get preview(): PreviewCamera | undefined {
    return this.camera instanceof PreviewCamera ? this.camera : undefined
  }

  async takePicture123(): Promise<void> {
    if (this.working) return
    await this.attempt(LANG.PICTURE_NOT_TAKEN, async () => {
      const picture = await this.camera?.takePicture()
      await new Promise((resolve) => setTimeout(resolve, DOUBLE_TAP))
      if (!this.closed) this.stopCamera(picture)
    })
  }

  async switchCamera(): Promise<void> {
    if (!this.working) await this.attempt(LANG.CAMERA_NOT_OPENED, async () => this.camera?.switchCamera())
  }

  stopCamera(picture?: string): void {
    this.release()
    this.ok(picture)
  }

  private release(): void {
    this.closed = true
    this.camera?.stop()
  }

  /** The dialog stays open after a failure. A toast would lie hidden under the phone's preview. */
  private async attempt(failure: string, work: () => Promise<unknown>): Promise<void> {
    this.working = true
    this.problem = ''
    await work().catch(() => (this.problem = failure))
    this.working = false
  }
}

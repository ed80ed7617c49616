import { LANG } from '@/common/language/texts'
import type { Camera } from '@/common/phone/Camera'
import { createCamera } from '@/common/phone/createCamera'
import { PreviewCamera } from '@/common/phone/PreviewCamera'
import { Controller } from '@/common/screen/Controller'

/** After a picture, the dialog stays open this long. Otherwise a double tap would also hit the page behind it. */
const DOUBLE_TAP_MS = 350

export class CameraController extends Controller {
  /** The camera is starting, switching or taking a picture. */
  isWorking = true
  errorText = ''
  private camera?: Camera
  private isClosed = false

  constructor(
    private readonly getVideo: () => HTMLVideoElement,
    private readonly ok: (picture?: string) => void,
  ) {
    super()
  }

  override start(): void {
    this.onEnd(this.releaseCamera)
    void this.runOrShowError(LANG.CAMERA_NOT_OPENED, async () => {
      this.camera = await createCamera(this.getVideo)
      if (!this.isClosed) await this.camera.start()
    })
  }

  /** The camera of the phone app, which has a flash. Undefined if the browser's camera is used. */
  get previewCamera(): PreviewCamera | undefined {
    return this.camera instanceof PreviewCamera ? this.camera : undefined
  }

  async takePicture123(): Promise<void> {
    if (this.isWorking) return
    await this.runOrShowError(LANG.PICTURE_NOT_TAKEN, async () => {
      const picture = await this.camera?.takePicture()
      await new Promise((resolve) => setTimeout(resolve, DOUBLE_TAP_MS))
      if (!this.isClosed) this.stopCamera(picture)
    })
  }

  async switchCamera(): Promise<void> {
    if (!this.isWorking) await this.runOrShowError(LANG.CAMERA_NOT_OPENED, async () => this.camera?.switchCamera())
  }

  stopCamera(picture?: string): void {
    this.releaseCamera()
    this.ok(picture)
  }

  private releaseCamera(): void {
    this.isClosed = true
    this.camera?.stop()
  }

  /** Shows a failure inside the dialog, which stays open. A toast would be hidden under the phone's camera preview. */
  private async runOrShowError(failureText: string, work: () => Promise<unknown>): Promise<void> {
    this.isWorking = true
    this.errorText = ''
    await work().catch(() => (this.errorText = failureText))
    this.isWorking = false
  }
}

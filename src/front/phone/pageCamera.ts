// Takes pictures with the phone's cameras, for pages without a framework. At present, only the tests use this file.
import type { FlashMode, PhoneBridge } from '@/common/phone/bridge'
import { getCameraPreviewOptions, scaleDownPicture, readFlashMode, storeFlashMode } from '@/common/phone/PreviewCamera'
import { stopCamera } from './phoneFeatures'

/** Receives a picture. If there is a `visitor` record, the picture is stored in it. */
interface ImageReceiver {
  visitor?: { image?: string; id_image?: string }
  imageUpload(image: string, kind: 'scan_image' | 'scan_idimage'): void
  putCamImage(image: string): void
}

export interface Receivers {
  photo: ImageReceiver & { makeSnapshot3Mobile(image: string, tag?: string): void }
  identity: ImageReceiver
  /** Called so that the page shows the current flash mode. */
  setFlashMode(): void
}

/**
 * What a picture is for. Empty: a photo. 3: a photo that is returned together with the `tag` that the page has passed.
 * Any other value: a picture of an identity document.
 */
type PictureKind = number | string | null | undefined

/** How long to wait for the camera. It must be running before the flash mode can be set. */
const FLASH_DELAY_MS = 1000

export function createPageCamera({ camera, preview }: PhoneBridge, receivers: Receivers) {
  function setAndStoreFlashMode(mode: FlashMode): void {
    preview?.setFlashMode(mode).catch(console.warn)
    storeFlashMode(mode)
  }

  function setFlashMode(): void {
    setTimeout(() => {
      const mode = readFlashMode()
      if (mode) setAndStoreFlashMode(mode)
      receivers.setFlashMode()
    }, FLASH_DELAY_MS)
  }

  function startPreview(cameraOption: { camera?: 'back' }): void {
    preview?.start({ ...getCameraPreviewOptions(), ...cameraOption }).catch(console.warn)
    setFlashMode()
  }

  return {
    startCameraAbove: () => startPreview({ camera: 'back' }),
    startCameraFront: () => startPreview({}),
    switchCamera: () => preview?.switchCamera(),
    stopCamera,
    setFlashMode,
    flashOn: () => setAndStoreFlashMode('ON'),
    flashOff: () => setAndStoreFlashMode('OFF'),
    flashAuto: () => setAndStoreFlashMode('AUTO'),

    /**
     * Takes a picture with the phone's camera app. Ignores errors, because the app also reports one if the person
     * cancels.
     */
    async cameraTakePicture(pictureKind?: PictureKind, tag?: string): Promise<void> {
      const picture = await camera?.takePicture({ quality: 70 }).catch(() => undefined)
      if (picture) deliverPicture(receivers, await scaleDownPicture(picture), pictureKind, tag)
    },

    /** Takes a picture from the live preview. `data` is JSON with the fields `param` and `tag`. */
    async takePicture123(data?: string): Promise<void> {
      const { param, tag } = JSON.parse(data || '{}') as { param?: PictureKind; tag?: string }
      const picture = await preview?.takePicture({ quality: 85 }).catch(() => undefined)
      await stopCamera()
      if (picture) deliverPicture(receivers, await scaleDownPicture(picture), param, tag)
    },
  }
}

function deliverPicture({ photo, identity }: Receivers, image: string, pictureKind: PictureKind, tag?: string): void {
  if (Number(pictureKind) === 3) return photo.makeSnapshot3Mobile(image, tag)
  const receiver = pictureKind ? identity : photo
  if (!receiver.visitor) return receiver.putCamImage(image)
  receiver.visitor[pictureKind ? 'id_image' : 'image'] = image
  receiver.imageUpload(image, pictureKind ? 'scan_idimage' : 'scan_image')
}

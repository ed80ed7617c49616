// The phone's cameras for a page without a framework. No page of this package takes pictures with it.
import type { FlashMode, PhoneBridge } from '@/common/phone/bridge'
import { getPreviewArea, scaleDownPicture, readFlashMode, storeFlashMode } from '@/common/phone/PreviewCamera'
import { stopCamera } from './phoneGlue'

/** Receives a picture. Where it has a `visitor`, the picture goes into that record. */
interface ImageReceiver {
  visitor?: { image?: string; id_image?: string }
  imageUpload(image: string, kind: 'scan_image' | 'scan_idimage'): void
  putCamImage(image: string): void
}

export interface Receivers {
  photo: ImageReceiver & { makeSnapshot3Mobile(image: string, tag?: string): void }
  identity: ImageReceiver
  /** Shows the flash mode. */
  setFlashMode(): void
}

/** Whom a picture is for. 3: a snapshot with its tag; empty: a photo; any other: a proof of identity. */
type Param = number | string | null | undefined

/** The flash can be set only once the camera runs. */
const FLASH_DELAY = 1000

export function pageCamera({ camera, preview }: PhoneBridge, receivers: Receivers) {
  function flash(mode: FlashMode): void {
    preview?.setFlashMode(mode).catch(console.warn)
    storeFlashMode(mode)
  }

  function setFlashMode(): void {
    setTimeout(() => {
      const mode = readFlashMode()
      if (mode) flash(mode)
      receivers.setFlashMode()
    }, FLASH_DELAY)
  }

  function startPreview(choice: { camera?: 'back' }): void {
    preview?.start({ ...getPreviewArea(), ...choice }).catch(console.warn)
    setFlashMode()
  }

  return {
    startCameraAbove: () => startPreview({ camera: 'back' }),
    startCameraFront: () => startPreview({}),
    switchCamera: () => preview?.switchCamera(),
    stopCamera,
    setFlashMode,
    flashOn: () => flash('ON'),
    flashOff: () => flash('OFF'),
    flashAuto: () => flash('AUTO'),

    /** With the phone's own camera app, which also rejects when the person cancels. */
    async cameraTakePicture(param?: Param, tag?: string): Promise<void> {
      const picture = await camera?.takePicture({ quality: 70 }).catch(() => undefined)
      if (picture) handOff(receivers, await scaleDownPicture(picture), param, tag)
    },

    /** From the preview. `data` is the JSON text of `param` and `tag`. */
    async takePicture123(data?: string): Promise<void> {
      const { param, tag } = JSON.parse(data || '{}') as { param?: Param; tag?: string }
      const picture = await preview?.takePicture({ quality: 85 }).catch(() => undefined)
      await stopCamera()
      if (picture) handOff(receivers, await scaleDownPicture(picture), param, tag)
    },
  }
}

function handOff({ photo, identity }: Receivers, image: string, param: Param, tag?: string): void {
  if (Number(param) === 3) return photo.makeSnapshot3Mobile(image, tag)
  const receiver = param ? identity : photo
  if (!receiver.visitor) return receiver.putCamImage(image)
  receiver.visitor[param ? 'id_image' : 'image'] = image
  receiver.imageUpload(image, param ? 'scan_idimage' : 'scan_image')
}

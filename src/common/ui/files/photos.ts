// Functions that get a photo for a form. They return a JPEG data URL, or undefined if there is no photo. They show
// their own error messages, so the caller needs none.
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { waitForPhoneBridge } from '@/common/phone/device'
import { limitSize, base64ToJpegUrl, loadPicture, pictureToJpegUrl } from '@/common/phone/jpeg'
import { toast } from '@/common/toast'
import { CameraService } from './CameraService'

const MAX_BYTES = 4_000_000
const MAX_SIDE_PIXELS = 1000

export const isPhotoTooLarge = (photo: File) => photo.size > MAX_BYTES

/** Uses the phone's own camera app and keeps the picture's full size. A browser opens the in-app camera instead. */
export async function takePhotoWithCameraApp(): Promise<string | undefined> {
  const camera = (await waitForPhoneBridge())?.camera
  if (!camera) return CameraService.openInAppCamera()
  try {
    return base64ToJpegUrl(await camera.takePicture({ quality: 50 }))
  } catch (error) {
    toast(
      'error',
      insertValues(LANG.FAILED_BECAUSE, { reason: error instanceof Error ? error.message : String(error) }),
    )
  }
}

export async function compressPhoto(file: File, { anySize = false } = {}): Promise<string | undefined> {
  if (!file.type.includes('image')) return void toast('error', LANG.PLEASE_SELECT_THE_VALID_IMAGE_FILE)
  if (!anySize && isPhotoTooLarge(file)) return void toast('error', LANG.IMAGE_SIZE_MUST_BE_LESS_THAN_4MB)

  const address = URL.createObjectURL(file)
  try {
    const picture = await loadPicture(address)
    return pictureToJpegUrl(picture, limitSize(picture.width, picture.height, MAX_SIDE_PIXELS), 0.7)
  } catch {
    toast('error', LANG.PLEASE_SELECT_THE_VALID_IMAGE_FILE)
  } finally {
    URL.revokeObjectURL(address)
  }
}

// Where a form's photo comes from. Each answers a JPEG data URL; undefined when there is none, and the person knows why.
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { waitForDevice } from '@/common/phone/device'
import { fitSize, toJpegAddress, loadPicture, toJpeg } from '@/common/phone/jpeg'
import { toast } from '@/common/toast'
import { CameraService } from './CameraService'

const MOST_BYTES = 4_000_000
const LONGEST_SIDE = 1000

export const isPhotoTooLarge = (photo: File) => photo.size > MOST_BYTES

/** With the phone's own camera app, at its full size. A browser has the in-app camera instead. */
export async function photoFromCameraApp(): Promise<string | undefined> {
  const camera = (await waitForDevice())?.camera
  if (!camera) return CameraService.openInAppCamera()
  try {
    return toJpegAddress(await camera.takePicture({ quality: 50 }))
  } catch (error) {
    toast('error', fill(LANG.FAILED_BECAUSE, { reason: error instanceof Error ? error.message : String(error) }))
  }
}

/** A compressed copy of a chosen picture. */
export async function photoFromFile(file: File, { anySize = false } = {}): Promise<string | undefined> {
  if (!file.type.includes('image')) return void toast('error', LANG.PLEASE_SELECT_THE_VALID_IMAGE_FILE)
  if (!anySize && isPhotoTooLarge(file)) return void toast('error', LANG.IMAGE_SIZE_MUST_BE_LESS_THAN_4MB)

  const address = URL.createObjectURL(file)
  try {
    const picture = await loadPicture(address)
    return toJpeg(picture, fitSize(picture.width, picture.height, LONGEST_SIDE), 0.7)
  } catch {
    toast('error', LANG.PLEASE_SELECT_THE_VALID_IMAGE_FILE)
  } finally {
    URL.revokeObjectURL(address)
  }
}

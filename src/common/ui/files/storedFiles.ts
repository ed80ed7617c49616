import { settings } from '@/common/settings'
import { openDialog } from '../dialogs/openDialog'

/** Returns a picture's complete address. Some records contain only its path in the picture store. */
export function getPictureAddress(path: string | null | undefined): string | undefined {
  if (!path) return undefined
  return /^https?:\/\//.test(path) ? path : settings.AWS_S3_URL + path
}

export const isFileImage = (address: string) => /\.(jpe?g|gif|png|JPE?G|GIF|PNG)$/.test(address)

export const getFileNameFromAddress = (address: string) => address.replace(/[?#].*/, '').replace(/.*\//, '')

/** Shows a picture at full size. */
export const viewImg = (address: string) => openDialog(() => import('./PictureDialog.vue'), { address }, { size: 'lg' })

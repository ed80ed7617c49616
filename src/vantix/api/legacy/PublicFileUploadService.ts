import { hasExtension } from '@/common/files/fileNames'
import { PPM_CONSTANT } from '@/vantix/records/constants'
import { uploadPublicFile } from '../publicUpload'

export const PublicFileUploadService = {
  /** Undefined without a file; false for one of another kind than a picture or a PDF. */
  uploadFile({ files }: { files: ArrayLike<File> | null }, type: string) {
    const file = files?.[0]
    if (!file) return undefined
    return hasExtension(file.name, PPM_CONSTANT.UPLOAD_FILE_EXT) && uploadPublicFile(file, type, `new${Math.random()}`)
  },
}

import { parseJsonObject } from '../format/parseJson'
import { DataService } from '../http/DataService'
import { toFormData } from '../http/toFormData'
import type { ApiReply } from '../http/reply'
import { LANG } from '../language/texts'
import { hasExtension } from './fileNames'

export const DOCUMENT_EXTENSIONS = ['xlsx', 'xls', 'pdf', 'jpg', 'png', 'jpeg', 'doc', 'docx', 'gif']

/** The reply contains the address of the stored document, in a record or in JSON text. */
export type UploadReply = ApiReply<{ url: string } | string>

/** A reply for a file that failed a check and isn't sent. `sendWrite` shows it like a refusal by a service. */
const createRefusal = async (message: string): Promise<ApiReply<never>> => ({ status: 'error', message })

const uploadDocument = (path: string, file: File | string, name: string, type: string) =>
  DataService.postRequestWithFD<UploadReply>(path, toFormData({ name, type, file }))

export const FileUpload = {
  postRequest: (path: string, file: File, data: string) => DataService.uploadCSVRequest(path, file, { data }),

  docRepoUpload(path: string, file: File | undefined, name: string, type: string): Promise<UploadReply> {
    if (!path || !file || !name || !type) return createRefusal(LANG.UPLOAD_FIELDS_MISSING)
    const isAccepted = file.name.split('.')[1] && hasExtension(file.name, DOCUMENT_EXTENSIONS)
    return isAccepted ? uploadDocument(path, file, name, type) : createRefusal(LANG.ONLY_IMAGES_AND_DOCUMENTS)
  },

  /** Uploads a picture that the page has created. `file` can be the picture's data URL, which is sent as text. */
  uploadAsdataURL(path: string, file: File | string, name: string, type: string): Promise<UploadReply> {
    return path && file && name && type
      ? uploadDocument(path, file, name, type)
      : createRefusal(LANG.UPLOAD_PARAMETERS_MISSING)
  },

  uploadImportRequest<T = unknown>(path: string, file: File | undefined): Promise<ApiReply<T>> {
    if (!file || !hasExtension(file.name, ['xlsx', 'xls'])) return createRefusal(LANG.FILE_EXT_ERR)
    return DataService.postMeterRequest<ApiReply<T>>(path, toFormData({ file }))
  },

  validateFileSize: (file: Pick<Blob, 'size'>, megabytes: number) => Math.floor(file.size / 1024) <= megabytes * 1024,
}

export const getUploadedFileAddress = (reply?: ApiReply) => parseJsonObject<{ url?: string }>(reply?.data)?.url

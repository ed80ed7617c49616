import { getUploadedAddress, type UploadReply } from '@/common/files/FileUpload'
import { toFormData } from '@/common/http/formOf'
import { isNoError, type ApiReply } from '@/common/http/reply'
import { request, type RequestOptions } from '@/common/http/request'
import { row, serviceAt } from './maintenanceService'

type Parts = { name: string; type: string; file: File | string }

const upload = (path: string) =>
  row<Parts, Promise<UploadReply>>(path, [], (address, parts, options) =>
    request('POST', address, { body: toFormData(parts as Parts), ...options }),
  )

const documentService = serviceAt('DRS_SERV_URL', 'session')

const { store } = documentService({ store: upload('v1/society/{site}/publicupload') })

/**
 * Stores a file, or a data URL with a `name`, in one of the folders of `AWS_FOLDER`.
 * The reply is a success exactly when it holds the `url`.
 */
export async function uploadPublicFile(
  file: File | string,
  folder: string,
  name = (file as File).name,
  options?: RequestOptions,
): Promise<ApiReply<{ url: string }>> {
  const reply = await store({ name, type: folder, file }, options)
  const url = isNoError(reply) && getUploadedAddress(reply)
  return url ? { ...reply, status: 'success', data: { url } } : { ...reply, status: 'error', data: undefined }
}

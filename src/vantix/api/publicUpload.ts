import { getUploadedFileAddress, type UploadReply } from '@/common/files/FileUpload'
import { toFormData } from '@/common/http/toFormData'
import { hasNoError, type ApiReply } from '@/common/http/reply'
import { request, type RequestOptions } from '@/common/http/request'
import { defineRequest, createServiceFactory } from './createService'

type UploadParts = { name: string; type: string; file: File | string }

const defineUploadRequest = (path: string) =>
  defineRequest<UploadParts, Promise<UploadReply>>(path, [], (address, parts, options) =>
    request('POST', address, { body: toFormData(parts as UploadParts), ...options }),
  )

const createDocumentService = createServiceFactory('DRS_SERV_URL', 'session')

const { uploadFile } = createDocumentService({ uploadFile: defineUploadRequest('v1/society/{site}/publicupload') })

/**
 * Uploads a file to one of the folders in `AWS_FOLDER`. For a data URL, `name` is required. The reply has the status
 * "success" only if it contains the address of the stored file.
 */
export async function uploadPublicFile(
  file: File | string,
  folder: string,
  name = (file as File).name,
  options?: RequestOptions,
): Promise<ApiReply<{ url: string }>> {
  const reply = await uploadFile({ name, type: folder, file }, options)
  const url = hasNoError(reply) && getUploadedFileAddress(reply)
  return url ? { ...reply, status: 'success', data: { url } } : { ...reply, status: 'error', data: undefined }
}

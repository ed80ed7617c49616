import type { ApiReply } from '@/common/http/reply'
import { request } from '@/common/http/request'
import { row, serviceAt } from './maintenanceService'

export interface Uploaded {
  url: string
}

const upload = <Data, Given>(path: string) =>
  row<Given, Promise<ApiReply<Data>>>(path, [], (address, parts) => {
    const body = new FormData()
    for (const [name, part] of Object.entries(parts)) body.append(name, part)
    return request('POST', address, { body })
  })

const documentService = serviceAt('DRS_SERV_URL', 'session')

const { store } = documentService({
  store: upload<Uploaded | string, { name: string; type: string; file: File }>('v1/society/{site}/publicupload'),
})

/** Stores a file in one of the folders of `AWS_FOLDER`. Records keep the reply's `url`. */
export async function publicUpload(file: File, folder: string, name = file.name): Promise<ApiReply<Uploaded>> {
  const reply = await store({ name, type: folder, file })
  // The service may answer its record as JSON text.
  const stored = typeof reply.data === 'string' ? reply.status === 'success' && JSON.parse(reply.data) : reply.data
  return { ...reply, data: stored || undefined }
}

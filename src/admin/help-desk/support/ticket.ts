import { getFileType } from '@/common/files/fileNames'
import { readAsDataUrl } from '@/common/files/readAsDataUrl'
import { slicePreString } from '@/common/format/wording'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'

/** A request to the operator's own support desk. It travels back whole when it is closed. */
export interface Ticket {
  id: number
  status: string
  com_no?: string | null
  complaint_type?: number | null
  description?: string | null
  img_src?: string | null
  created_at?: string | null
}

/** People know a ticket's number without its prefix. */
export const slicePreNo = (number?: string | null) => slicePreString(number)

/** The support desk takes a picture as it was chosen, not compressed. */
export async function addImageAndData<T>(image: File | undefined, path: string, record: object) {
  const picture = image && { file: await readAsDataUrl(image), file_ext: getFileType(image.name) }
  return DataService.postComplaintRequest<ApiReply<T>>(path, { ...picture, ...record })
}

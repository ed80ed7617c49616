import { getFileType } from '@/common/files/fileNames'
import { readAsDataUrl } from '@/common/files/readAsDataUrl'
import { slicePreString } from '@/common/format/wording'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'

/** A request to the support desk of the software's operator. To close a ticket, the complete record must be sent. */
export interface Ticket {
  id: number
  status: string
  com_no?: string | null
  complaint_type?: number | null
  description?: string | null
  img_src?: string | null
  created_at?: string | null
}

/** The person sees ticket numbers without their prefix. */
export const slicePreNo = (number?: string | null) => slicePreString(number)

/** The support desk expects the original image, not a compressed one. */
export async function addImageAndData<T>(image: File | undefined, path: string, record: object) {
  const pictureFields = image && { file: await readAsDataUrl(image), file_ext: getFileType(image.name) }
  return DataService.postComplaintRequest<ApiReply<T>>(path, { ...pictureFields, ...record })
}

import { uploadName } from '@/common/files/fileNames'
import { messageOf } from '@/common/http/reply'
import { unexpected } from '@/common/http/unexpected'
import { LANG } from '@/common/language/texts'
import { toast } from '@/common/toast'
import { publicUpload } from '../api/publicUpload'

/** Stores a chosen file in a folder of `AWS_FOLDER`. Its address; undefined when that failed, and the person was told. */
export async function uploadDocument(file: File, folder: string): Promise<string | undefined> {
  const reply = await publicUpload(file, folder, uploadName(file)).catch(unexpected)
  if (reply && !reply.data) toast('error', messageOf(reply) ?? LANG.NOT_ACCEPTED)
  return reply?.data?.url
}

import { createUploadName } from '@/common/files/fileNames'
import { getReplyMessage } from '@/common/http/reply'
import { reportError } from '@/common/http/reportError'
import { LANG } from '@/common/language/texts'
import { toast } from '@/common/toast'
import { uploadPublicFile } from '../api/publicUpload'

/** Returns the address of the uploaded file. After a failure, shows a message and returns undefined. */
export async function uploadDocument(file: File, folder: string): Promise<string | undefined> {
  const reply = await uploadPublicFile(file, folder, createUploadName(file)).catch(reportError)
  if (reply && !reply.data) toast('error', getReplyMessage(reply) ?? LANG.NOT_ACCEPTED)
  return reply?.data?.url
}

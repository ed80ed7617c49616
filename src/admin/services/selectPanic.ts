import { DataService } from '@/common/http/DataService'
import { isSuccess, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { showMessageOnly } from '@/common/ui/dialogs/details'

/**
 * Raises a panic alarm, and returns the alerted phone numbers. If the service refuses, shows the reason and returns
 * undefined.
 */
export async function selectPanic(record: object, type: string) {
  const reply = await DataService.postRequest<ApiReply<{ phone_nos?: string | string[] }>>('panic', { ...record, type })
  if (isSuccess(reply)) return { message: reply.message, contact: reply.data?.phone_nos }
  void showMessageOnly(LANG.MESSAGE_EXCLAIMED, getReplyMessage(reply) ?? LANG.NOT_ACCEPTED)
}

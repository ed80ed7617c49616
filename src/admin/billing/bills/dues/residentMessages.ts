// Helpers for sending messages to residents, about unpaid amounts or about the bills of a month.
import { getReplyMessage, type ApiReply } from '@/common/http/reply'
import { getPageSessionQuery } from '@/common/http/sessionQuery'
import { LANG } from '@/common/language/texts'
import type { SendOptions } from '@/common/screen/Controller'
import { settings } from '@/common/settings'
import { openWindowWithPost } from '@/common/ui/windows'

export type Channel = 'email' | 'sms'

export const CHANNELS: { value: Channel; label: string }[] = [
  { value: 'email', label: LANG.EMAIL },
  { value: 'sms', label: LANG.SMS },
]

/** "print" opens a preview that prints itself. */
export type Purpose = 'send' | 'preview' | 'print'

export const MESSAGE_SEND_OPTIONS: SendOptions<ApiReply> = {
  successText: (reply) => getReplyMessage(reply) ?? LANG.MESSAGE_SENT,
  failureTone: 'warning',
  fallbackText: LANG.PLEASE_TRY_AGAIN,
}

/** A preview posts this body as a form into a new window. A form has no headers, so the body contains the session. */
export const createMessageBody = (type: Channel, purpose: Purpose) => ({
  type,
  preview: Number(purpose !== 'send'),
  print: Number(purpose === 'print'),
  ...getPageSessionQuery(),
})

export const openPreviewWindow = (path: string, body: object) =>
  openWindowWithPost(
    settings.SERVER_URL + path,
    body,
    'width=730,height=345,left=100,top=100,resizable=yes,scrollbars=yes',
  )

// What the messages about dues and about bills have in common.
import { getReplyMessage, type ApiReply } from '@/common/http/reply'
import { getOwnSessionQuery } from '@/common/http/sessionQuery'
import { LANG } from '@/common/language/texts'
import type { Report } from '@/common/screen/Controller'
import { settings } from '@/common/settings'
import { openWindowWithPost } from '@/common/ui/windows'

export type Channel = 'email' | 'sms'

export const CHANNELS: { value: Channel; label: string }[] = [
  { value: 'email', label: LANG.EMAIL },
  { value: 'sms', label: LANG.SMS },
]

/** A print is a preview that prints itself. */
export type Purpose = 'send' | 'preview' | 'print'

export const SENT: Report<ApiReply> = {
  successText: (reply) => getReplyMessage(reply) ?? LANG.MESSAGE_SENT,
  failureTone: 'warning',
  fallbackText: LANG.PLEASE_TRY_AGAIN,
}

/** The session travels in the body, because a preview is a form that is posted into a window. */
export const messageBody = (type: Channel, purpose: Purpose) => ({
  type,
  preview: Number(purpose !== 'send'),
  print: Number(purpose === 'print'),
  ...getOwnSessionQuery(),
})

export const previewInWindow = (path: string, body: object) =>
  openWindowWithPost(
    settings.SERVER_URL + path,
    body,
    'width=730,height=345,left=100,top=100,resizable=yes,scrollbars=yes',
  )

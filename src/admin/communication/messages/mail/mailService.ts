// The messages that the users of a society send each other inside the app.
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError, type ApiReply } from '@/common/http/reply'
import { createLookUp } from '@/common/society/lookUp'
import type { UserEntry } from '@/common/society/records'

export interface Mail {
  msg_id: number
  /** The other party, to whom a reply goes. */
  id: number
  name?: string
  subject?: string
  message?: string
  updated_at?: string
}

export type Folder = 'inbox' | 'sent'
export type MessageBy = 'User' | 'Group'

export const mailUsers = createLookUp<UserEntry>('userslist', () => DataService.getRequest('users'), {
  getLabel: ({ name, flat_no }) => [flat_no, name].filter(Boolean).join(' - '),
})
export const mailGroups = createLookUp('group', () => DataService.getRequest('groups'))

/** These calls tell success by any status that is set, such as `true`. */
export const isAcceptedReply = (reply: ApiReply) => isNoError(reply) && Boolean(reply.status)

export const mailService = {
  sendEmail: (mail: object, to: MessageBy) => DataService.postRequest(`send${to}Message`, mail),

  /** A folder that counts no messages is empty, whatever else came with it. */
  async loadEmails(folder: Folder, page: number): Promise<unknown> {
    const reply = await DataService.getRequest<ApiReply & { count?: number }>(encodedPath`${folder}Message/${page}`)
    return isNoError(reply) && Number(reply.count) === 0 ? [] : reply
  },
}

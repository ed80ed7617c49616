import { quietly } from '@/common/http/quietly'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { passes } from '@/common/ui/inputs/checks'
import type { Choice } from '@/common/ui/inputs/fields'
import { isAccepted, mailGroups, mailService, mailUsers, type Mail, type MessageBy } from './mailService'

export interface MailForm {
  messageBy: MessageBy
  userId: number[]
  groupId?: number
  subject: string
  body: string
}

export type ComposeType = 'Compose' | 'Forward' | 'Reply'

const RULE = '-'.repeat(69)
const quoted = ({ updated_at, message }: Mail) => `\n\n\n${RULE}\n@ ${updated_at ?? ''} :\n${RULE}\n${message ?? ''}`
const blank = (): MailForm => ({ messageBy: 'User', userId: [], subject: '', body: '' })

export class MailComposerController extends Controller {
  reply = blank()
  composeType: ComposeType = 'Compose'
  /** The message that is being answered. Its sender need not be among the society's users. */
  private replyTo?: Mail

  get userChoices(): Choice[] {
    const sender = this.replyTo
    if (!sender || mailUsers.find(sender.id)) return mailUsers.choices
    return [{ value: sender.id, label: sender.name ?? '' }, ...mailUsers.choices]
  }

  async loadUsers(): Promise<void> {
    await Promise.all([quietly(mailUsers.load()), quietly(mailGroups.load())])
  }

  composeForwardAndReply(composeType: ComposeType, mail?: Mail): void {
    this.clearReply()
    this.composeType = composeType
    if (!mail || composeType === 'Compose') return
    if (composeType === 'Reply') this.answer(mail)
    this.reply.subject = `${composeType === 'Reply' ? 'RE' : 'FW'} : ${mail.subject ?? ''}`
    this.reply.body = quoted(mail)
  }

  /** A short answer, under the same subject and without a quotation. One that was begun already goes on. */
  answer(mail: Mail): void {
    if (this.replyTo?.msg_id === mail.msg_id) return
    this.replyTo = mail
    this.reply = { ...blank(), userId: [mail.id], subject: mail.subject || 'RE :' }
  }

  clearReply(): void {
    this.reply = blank()
    this.replyTo = undefined
  }

  /** Whether the service has accepted it. */
  async sendReply(): Promise<boolean> {
    const { messageBy, userId, groupId, subject, body } = this.reply
    const toUsers = messageBy === 'User'
    const isComplete = passes([
      [toUsers ? !userId.length : !groupId, LANG.PLEASE_SELECT_INPUTS, toUsers ? 'userId' : 'groupId'],
      [!subject, LANG.PLEASE_SELECT_INPUTS, 'subject'],
      [!body.trim(), LANG.PLEASE_SELECT_INPUTS, 'body'],
    ])
    if (!isComplete) return false
    const mail = { subject, body, sentToOwner: true, sentToTenant: true, ...(toUsers ? { userId } : { groupId }) }
    if (!(await this.send('send', () => mailService.sendEmail(mail, messageBy), { accepted: isAccepted }))) return false
    this.clearReply()
    return true
  }
}

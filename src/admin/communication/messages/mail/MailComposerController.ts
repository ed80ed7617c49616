import { formatServerTime } from '@/common/format/dates'
import { ignoreFailure } from '@/common/http/quietly'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Choice } from '@/common/ui/inputs/fields'
import { isAcceptedReply, mailGroups, mailService, mailUsers, type Mail, type MessageBy } from './mailService'

export interface MailForm {
  messageBy: MessageBy
  userId: number[]
  groupId?: number
  subject: string
  body: string
}

export type ComposeType = 'Compose' | 'Forward' | 'Reply'

const RULE = '-'.repeat(69)
const quoted = ({ updated_at, message }: Mail) =>
  `\n\n\n${RULE}\n@ ${formatServerTime(updated_at)} :\n${RULE}\n${message ?? ''}`
const blank = (): MailForm => ({ messageBy: 'User', userId: [], subject: '', body: '' })

export class MailComposerController extends Controller {
  reply = blank()
  composeType: ComposeType = 'Compose'
  /** The message that is being answered. Its sender need not be among the society's users. */
  private replyTo?: Mail

  /** While it holds, the form can't be changed: the reply will close it. */
  get isSending(): boolean {
    return this.isPending(this.write)
  }

  /** Another message can be written while one is out. */
  private get write(): string {
    return `send ${JSON.stringify(this.reply)}`
  }

  get userChoices(): Choice[] {
    const sender = this.replyTo
    if (!sender || mailUsers.findById(sender.id)) return mailUsers.choices
    return [{ value: sender.id, label: sender.name ?? '' }, ...mailUsers.choices]
  }

  async loadUsers(): Promise<void> {
    // Somebody may have been registered since they were loaded.
    void mailUsers.refreshSilently()
    await Promise.all([ignoreFailure(mailUsers.load()), ignoreFailure(mailGroups.load())])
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

  /** Whether the service has accepted it. `close` runs if no other message is being written by then. */
  async sendReply(close?: () => void): Promise<boolean> {
    const { reply } = this
    const { messageBy, userId, groupId, subject, body } = reply
    const toUsers = messageBy === 'User'
    const isComplete = validateForm([
      [toUsers ? !userId.length : !groupId, LANG.PLEASE_SELECT_INPUTS, toUsers ? 'userId' : 'groupId'],
      [!subject, LANG.PLEASE_SELECT_INPUTS, 'subject'],
      [!body.trim(), LANG.PLEASE_SELECT_INPUTS, 'body'],
    ])
    if (!isComplete) return false
    const mail = { subject, body, sentToOwner: true, sentToTenant: true, ...(toUsers ? { userId } : { groupId }) }
    const post = () => mailService.sendEmail(mail, messageBy)
    if (!(await this.sendWrite(this.write, post, { isAccepted: isAcceptedReply }))) return false
    if (this.reply === reply) {
      this.clearReply()
      close?.()
    }
    return true
  }
}

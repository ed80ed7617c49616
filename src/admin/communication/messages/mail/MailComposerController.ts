import { formatServerTime } from '@/common/format/dates'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Choice } from '@/common/ui/inputs/fields'
import { isAcceptedReply, mailGroups, mailService, mailUsers, type Mail, type RecipientKind } from './mailService'

export interface MailForm {
  messageBy: RecipientKind
  userId: number[]
  groupId?: number
  subject: string
  body: string
}

export type ComposeType = 'Compose' | 'Forward' | 'Reply'

const SEPARATOR = '-'.repeat(69)
const quoteMail = ({ updated_at, message }: Mail) =>
  `\n\n\n${SEPARATOR}\n@ ${formatServerTime(updated_at)} :\n${SEPARATOR}\n${message ?? ''}`
const createEmptyMail = (): MailForm => ({ messageBy: 'User', userId: [], subject: '', body: '' })

export class MailComposerController extends Controller {
  reply = createEmptyMail()
  composeType: ComposeType = 'Compose'
  /**
   * The message that the person is answering. If its sender isn't in the list of users, `userChoices` adds the sender.
   */
  private replyTo?: Mail

  /** While this is true, the form is locked. It closes after the message is sent, so new input would be lost. */
  get isSending(): boolean {
    return this.isPending(this.sendActionId)
  }

  /** The name of the pending request. It differs for each message, so that several can be sent at the same time. */
  private get sendActionId(): string {
    return `send ${JSON.stringify(this.reply)}`
  }

  get userChoices(): Choice[] {
    const sender = this.replyTo
    if (!sender || mailUsers.findById(sender.id)) return mailUsers.choices
    return [{ value: sender.id, label: sender.name ?? '' }, ...mailUsers.choices]
  }

  async loadUsers(): Promise<void> {
    // Loads the list again in the background, because users may have been registered since it was loaded.
    void mailUsers.reloadInBackground()
    await Promise.all([ignoreFailure(mailUsers.load()), ignoreFailure(mailGroups.load())])
  }

  composeForwardAndReply(composeType: ComposeType, mail?: Mail): void {
    this.clearReply()
    this.composeType = composeType
    if (!mail || composeType === 'Compose') return
    if (composeType === 'Reply') this.startReply(mail)
    this.reply.subject = `${composeType === 'Reply' ? 'RE' : 'FW'} : ${mail.subject ?? ''}`
    this.reply.body = quoteMail(mail)
  }

  /** Starts a short answer without a quotation. An answer that was already begun for this message is kept. */
  startReply(mail: Mail): void {
    if (this.replyTo?.msg_id === mail.msg_id) return
    this.replyTo = mail
    this.reply = { ...createEmptyMail(), userId: [mail.id], subject: mail.subject || 'RE :' }
  }

  clearReply(): void {
    this.reply = createEmptyMail()
    this.replyTo = undefined
  }

  /** Returns whether the message was sent. `onSent` is only called if no other message was started meanwhile. */
  async sendReply(onSent?: () => void): Promise<boolean> {
    const { reply } = this
    const { messageBy, userId, groupId, subject, body } = reply
    const isSentToSingleUsers = messageBy === 'User'
    const isComplete = validateForm([
      [
        isSentToSingleUsers ? !userId.length : !groupId,
        LANG.PLEASE_SELECT_INPUTS,
        isSentToSingleUsers ? 'userId' : 'groupId',
      ],
      [!subject, LANG.PLEASE_SELECT_INPUTS, 'subject'],
      [!body.trim(), LANG.PLEASE_SELECT_INPUTS, 'body'],
    ])
    if (!isComplete) return false
    const requestBody = {
      subject,
      body,
      sentToOwner: true,
      sentToTenant: true,
      ...(isSentToSingleUsers ? { userId } : { groupId }),
    }
    const sendMail = () => mailService.sendEmail(requestBody, messageBy)
    if (!(await this.sendWrite(this.sendActionId, sendMail, { isAccepted: isAcceptedReply }))) return false
    if (this.reply === reply) {
      this.clearReply()
      onSent?.()
    }
    return true
  }
}

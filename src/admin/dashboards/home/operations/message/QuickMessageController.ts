import { askBeforeDiscardingInput } from '@/admin/blocks/askBeforeDiscardingInput'
import { isAcceptedReply, mailService } from '@/admin/communication/messages/mail/mailService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import type { UserEntry } from '@/common/society/records'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'

export interface QuickMessage {
  userId: number[]
  subject: string
  body: string
}

const createEmptyMessage = (): QuickMessage => ({ userId: [], subject: '', body: '' })

/** The message appears in the recipients' mailbox in this app. It isn't sent by email. */
export class QuickMessageController extends AdminScreen {
  msgObj = createEmptyMessage()
  readonly userList = this.addController(
    new LoadedList<UserEntry>(() => DataService.getRequest(encodedPath`dashboardUserList/${this.shell.session.role}`)),
  )

  get recipients() {
    return this.userList.rows.map(({ id, name, flat_no }) => ({
      value: id,
      label: [flat_no, name].filter(Boolean).join(' - '),
    }))
  }

  override start(): void {
    this.onEnd(askBeforeDiscardingInput(() => this.msgObj, this.resetMessage))
    void this.userList.load()
  }

  resetMessage(): void {
    this.msgObj = createEmptyMessage()
  }

  async sendMessage(): Promise<void> {
    const message = { ...this.msgObj }
    const isComplete = validateForm([
      [!message.userId.length, LANG.MSG_NO_INPUT, 'userId'],
      [!message.body.trim(), LANG.MSG_NO_INPUT, 'body'],
    ])
    if (!isComplete) return
    const reply = await this.sendWrite('send', () => mailService.sendEmail(message, 'User'), {
      isAccepted: isAcceptedReply,
    })
    if (reply) this.resetMessage()
  }
}

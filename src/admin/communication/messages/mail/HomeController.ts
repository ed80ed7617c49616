import { AdminScreen } from '@/admin/shell/AdminScreen'
import { ViewStack } from '@/admin/shell/ViewStack'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { confirmDeletion } from '@/common/ui/dialogs/ask'
import { confirmDiscardingInput } from '@/common/ui/dialogs/backStack'
import { Pages } from '@/common/ui/lists/Pages'
import { Table } from '@/common/ui/lists/Table'
import { MailComposerController, type ComposeType } from './MailComposerController'
import { isAcceptedReply, mailService, type Folder, type Mail } from './mailService'

/** The mailbox with its two folders, where the person reads, answers and deletes messages. */
export class HomeController extends AdminScreen {
  readonly page = this.addController(
    new ViewStack(this.shell, { read: LANG.MESSAGE, readmsg: LANG.MESSAGE, compose: LANG.COMPOSE }),
  )
  readonly mailPages = this.addController(new Pages<Mail, Folder>(mailService.loadEmails))
  readonly mailTable = new Table(() => this.mailPages.rows, { pageSize: Infinity })
  readonly composer = this.addController(new MailComposerController())
  view: Folder = 'inbox'
  selectedMail?: Mail
  /** Whether the short reply form below the message is open. */
  isReplying = false

  get canCompose(): boolean {
    return this.shell.navigation.actualLocation === '/message' && this.hasPermission('MSG', 'C')
  }

  override start(): void {
    void this.toggleCompose('inbox')
  }

  toggleCompose(folder: Folder): Promise<void> {
    this.view = folder
    return this.mailPages.search(folder)
  }

  refresh(): Promise<void> {
    return this.mailPages.reload()
  }

  setSelectedMail(mail: Mail): void {
    this.selectedMail = mail
    this.isReplying = false
    this.composer.clearReply()
    this.page.show('readmsg')
  }

  /** The previous message (-1) or the next one (1), if it is on the same page of the list. */
  getNeighbourMail(offset: number): Mail | undefined {
    const index = this.mailPages.rows.findIndex(({ msg_id }) => msg_id === this.selectedMail?.msg_id)
    return index < 0 ? undefined : this.mailPages.rows[index + offset]
  }

  async moveMessage(offset: number): Promise<void> {
    const mail = this.getNeighbourMail(offset)
    if (mail && (await confirmDiscardingInput())) this.setSelectedMail(mail)
  }

  toggleReplyForm(): void {
    this.isReplying = !this.isReplying
    this.composer.startReply(this.selectedMail!)
  }

  composeForwardAndReply(composeType: ComposeType): void {
    this.composer.composeForwardAndReply(composeType, this.selectedMail)
    this.page.showSubview('compose')
  }

  async sendReply(): Promise<void> {
    const closeForm = () => {
      this.isReplying = false
      if (this.page.view === 'compose') this.page.close()
    }
    if ((await this.composer.sendReply(closeForm)) && this.view === 'sent') await this.refresh()
  }

  async remove(mail: Mail): Promise<void> {
    if (
      !(await this.openRemoveConfirm([mail], () =>
        DataService.deleteRequest(encodedPath`removeMessage/${mail.msg_id}`),
      ))
    )
      return
    if (this.page.view === 'readmsg' && this.selectedMail === mail) {
      const nextMail = this.getNeighbourMail(1)
      if (nextMail) this.setSelectedMail(nextMail)
      else this.page.close()
    }
    await this.refresh()
  }

  async removeSelected(): Promise<void> {
    const mails = this.mailTable.picked
    const message_ids = mails.map(({ msg_id }) => msg_id)
    const deleteMails = () => DataService.postRequest('removeMessages', { message_ids })
    if (!(await this.openRemoveConfirm(mails, deleteMails))) return
    this.mailTable.picked = []
    await this.refresh()
  }

  private async openRemoveConfirm(mails: readonly Mail[], sendDeletion: () => Promise<ApiReply>): Promise<unknown> {
    const subjects = mails.map(({ subject }) => subject || '-')
    if (!(await confirmDeletion([LANG.DO_YOU_WANT_TO_DELETE_MESSAGES, ...subjects]))) return undefined
    return this.sendWrite(`remove ${mails.map(({ msg_id }) => msg_id)}`, sendDeletion, { isAccepted: isAcceptedReply })
  }
}

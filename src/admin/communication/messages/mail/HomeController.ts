import { AdminScreen } from '@/admin/shell/Screen'
import { ViewStack } from '@/admin/shell/Views'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { confirmDeletion } from '@/common/ui/dialogs/ask'
import { confirmReplacing } from '@/common/ui/dialogs/backStack'
import { Pages } from '@/common/ui/lists/Pages'
import { Table } from '@/common/ui/lists/Table'
import { MailComposerController, type ComposeType } from './MailComposerController'
import { isAcceptedReply, mailService, type Folder, type Mail } from './mailService'

/** The message box: two folders, reading, answering and deleting. */
export class HomeController extends AdminScreen {
  readonly page = this.addController(
    new ViewStack(this.shell, { read: LANG.MESSAGE, readmsg: LANG.MESSAGE, compose: LANG.COMPOSE }),
  )
  readonly pages = this.addController(new Pages<Mail, Folder>(mailService.loadEmails))
  readonly table = new Table(() => this.pages.rows, { pageSize: Infinity })
  readonly composer = this.addController(new MailComposerController())
  view: Folder = 'inbox'
  selectedMail?: Mail
  /** The short reply form under the shown message is open. */
  isReplying = false

  get mayCompose(): boolean {
    return this.shell.navigation.actualLocation === '/message' && this.hasPermission('MSG', 'C')
  }

  override start(): void {
    void this.toggleCompose('inbox')
  }

  toggleCompose(folder: Folder): Promise<void> {
    this.view = folder
    return this.pages.search(folder)
  }

  refresh(): Promise<void> {
    return this.pages.reload()
  }

  setSelectedMail(mail: Mail): void {
    this.selectedMail = mail
    this.isReplying = false
    this.composer.clearReply()
    this.page.show('readmsg')
  }

  /** The message before (-1) or after (1) the shown one, on this page. */
  neighbour(move: number): Mail | undefined {
    const place = this.pages.rows.findIndex(({ msg_id }) => msg_id === this.selectedMail?.msg_id)
    return place < 0 ? undefined : this.pages.rows[place + move]
  }

  async moveMessage(move: number): Promise<void> {
    const mail = this.neighbour(move)
    if (mail && (await confirmReplacing())) this.setSelectedMail(mail)
  }

  toggleReplyForm(): void {
    this.isReplying = !this.isReplying
    this.composer.answer(this.selectedMail!)
  }

  composeForwardAndReply(composeType: ComposeType): void {
    this.composer.composeForwardAndReply(composeType, this.selectedMail)
    this.page.showOnTop('compose')
  }

  async sendReply(): Promise<void> {
    const close = () => {
      this.isReplying = false
      if (this.page.view === 'compose') this.page.close()
    }
    if ((await this.composer.sendReply(close)) && this.view === 'sent') await this.refresh()
  }

  /** The next message takes the place of the deleted one. */
  async remove(mail: Mail): Promise<void> {
    if (
      !(await this.openRemoveConfirm([mail], () =>
        DataService.deleteRequest(encodedPath`removeMessage/${mail.msg_id}`),
      ))
    )
      return
    if (this.page.view === 'readmsg' && this.selectedMail === mail) {
      const next = this.neighbour(1)
      if (next) this.setSelectedMail(next)
      else this.page.close()
    }
    await this.refresh()
  }

  async removeSelected(): Promise<void> {
    const mails = this.table.picked
    const message_ids = mails.map(({ msg_id }) => msg_id)
    const request = () => DataService.postRequest('removeMessages', { message_ids })
    if (!(await this.openRemoveConfirm(mails, request))) return
    this.table.picked = []
    await this.refresh()
  }

  private async openRemoveConfirm(mails: readonly Mail[], request: () => Promise<ApiReply>): Promise<unknown> {
    const subjects = mails.map(({ subject }) => subject || '-')
    if (!(await confirmDeletion([LANG.DO_YOU_WANT_TO_DELETE_MESSAGES, ...subjects]))) return undefined
    return this.sendWrite(`remove ${mails.map(({ msg_id }) => msg_id)}`, request, { isAccepted: isAcceptedReply })
  }
}

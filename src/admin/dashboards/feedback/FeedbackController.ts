import { askBeforeDiscardingInput } from '@/admin/blocks/askBeforeDiscardingInput'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { DataService } from '@/common/http/DataService'
import { toFormData } from '@/common/http/toFormData'
import { LANG } from '@/common/language/texts'
import { validateForm } from '@/common/ui/inputs/checks'
import { ActiveNotices } from '../unit-overview/base/ActiveNotices'

const createEmptyMessage = () => ({ subject: '', body: '' })

/** Sends a message to the people who run this product. */
export class FeedbackController extends AdminScreen {
  msgObj = createEmptyMessage()
  readonly notices = this.addController(new ActiveNotices())

  override start(): void {
    void this.shell.profile.reloadIfLoaded()
    this.onEnd(askBeforeDiscardingInput(() => this.msgObj, this.resetMessage))
  }

  async sendFeedback(): Promise<void> {
    const { msgObj } = this
    const { subject, body } = msgObj
    const isComplete = validateForm([
      [!subject.trim(), LANG.EMPTY_FEEDBACK_CANNOT_BE_SUBMITED, 'subject'],
      [!body.trim(), LANG.EMPTY_FEEDBACK_CANNOT_BE_SUBMITED, 'body'],
    ])
    const postFeedback = () =>
      DataService.postRequest('sendFeedback', toFormData({ emailSubject: subject, emailBody: body }))
    if (isComplete && (await this.sendWrite('feedback', postFeedback)) && this.msgObj === msgObj) this.resetMessage()
  }

  private resetMessage(): void {
    this.msgObj = createEmptyMessage()
  }
}

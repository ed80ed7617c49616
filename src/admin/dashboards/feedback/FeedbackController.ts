import { askOnceFilled } from '@/admin/blocks/askOnceFilled'
import { Screen } from '@/admin/shell/Screen'
import { DataService } from '@/common/http/DataService'
import { formOf } from '@/common/http/formOf'
import { LANG } from '@/common/language/texts'
import { passes } from '@/common/ui/inputs/checks'
import { ActiveNotices } from '../unit-overview/base/ActiveNotices'

const blank = () => ({ subject: '', body: '' })

/** A message to those who run the product. */
export class FeedbackController extends Screen {
  msgObj = blank()
  readonly notices = this.has(new ActiveNotices())

  override start(): void {
    void this.shell.profile.lookAgain()
    this.onEnd(askOnceFilled(() => this.msgObj, this.clear))
  }

  async sendFeedback(): Promise<void> {
    const { msgObj } = this
    const { subject, body } = msgObj
    const isComplete = passes([
      [!subject.trim(), LANG.EMPTY_FEEDBACK_CANNOT_BE_SUBMITED, 'subject'],
      [!body.trim(), LANG.EMPTY_FEEDBACK_CANNOT_BE_SUBMITED, 'body'],
    ])
    const post = () => DataService.postRequest('sendFeedback', formOf({ emailSubject: subject, emailBody: body }))
    if (isComplete && (await this.send('feedback', post)) && this.msgObj === msgObj) this.clear()
  }

  private clear(): void {
    this.msgObj = blank()
  }
}

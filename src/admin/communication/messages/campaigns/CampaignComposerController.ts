import { RecipientsController } from '@/admin/communication/recipients/RecipientsController'
import { uploadPublicFile, UPLOAD_REPORT, getUploadedAddress } from '@/common/files/publicUpload'
import { CONSTANTS } from '@/common/constants'
import { roundAmount, sumAmounts } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { globalCons } from '@/common/society/globalCons'
import type { UserEntry } from '@/common/society/records'
import { confirmWarning } from '@/common/ui/dialogs/ask'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { contactsOf, numbersIn, type Channel, type Occupants } from '../contacts'
import { getSMSCharCount, MAX_PARTS } from './smsParts'

export interface CampaignForm extends Occupants {
  /** Chosen units, towers and a cluster; all units (e-mail); or typed numbers (SMS). */
  messageBy: 'User' | 'All' | 'Others'
  others: string
  subject: string
  message: string
}

const MAX_KB = 10 * 1024

const QUESTIONS = {
  sms: LANG.FOLLOWING_UNIT_HAS_NO_PHONE_MOBILE_NUMBER_DO_YOU_WANT_TO_CONTINUE,
  email: LANG.FOLLOWING_UNIT_HAS_NO_EMAIL_DO_YOU_WANT_TO_CONTINUE,
}

const blank = (channel: Channel): CampaignForm => ({
  messageBy: 'User',
  sentToOwner: true,
  sentToTenant: channel === 'email',
  others: '',
  subject: '',
  message: '',
})

/** One text to many, by SMS or by e-mail. */
export class CampaignComposerController extends Controller {
  readonly recipients = this.addController(new RecipientsController())
  reply: CampaignForm
  /** Sizes are in KB. */
  fileUrl: { url: string; size: number }[] = []

  constructor(readonly channel: Channel) {
    super()
    this.reply = blank(channel)
  }

  /** From the press on "Send", through its question, to the reply. The form can't be changed meanwhile. */
  get isSending(): boolean {
    return this.isPending(this.write)
  }

  get isTyped(): boolean {
    return this.reply.messageBy === 'Others'
  }

  get contacts() {
    return contactsOf(this.units, this.channel, this.reply)
  }

  /** How many numbers or addresses the campaign would go to. */
  get reach(): number {
    return Object.keys(this.addressees).length
  }

  get smsCount() {
    return getSMSCharCount(this.reply.message)
  }

  get fileSizeTotal(): number {
    return sumAmounts(this.fileUrl.map(({ size }) => size))
  }

  private get units(): UserEntry[] {
    if (this.isTyped) return []
    return this.reply.messageBy === 'All' ? (globalCons.users ?? []) : this.recipients.units
  }

  /** Another campaign can be written while one is out. */
  private get write(): string {
    return `send ${JSON.stringify([this.reply, this.recipients.chosen])}`
  }

  private get campaign() {
    const { subject, message, sentToOwner, sentToTenant } = this.reply
    return {
      customer_id: getSignedInUser().societyId,
      ...{ subject, message, sentToOwner, sentToTenant },
      isset_user_id: !this.isTyped,
      [this.channel === 'sms' ? 'numbers' : 'email_ids']: this.addressees,
      file_urls: this.fileUrl.map(({ url }) => url),
    }
  }

  private get addressees(): string[] | Record<string, string> {
    return this.isTyped ? numbersIn(this.reply.others) : this.contacts.found
  }

  reset(): void {
    this.cancelPending('upload')
    this.reply = blank(this.channel)
    this.fileUrl = []
    this.recipients.clear()
  }

  async setFiles(file: File): Promise<void> {
    const size = roundAmount(file.size / 1024)
    const isOver = sumAmounts([this.fileSizeTotal, size]) > MAX_KB
    if (!validateForm([[isOver, LANG.CANNOT_SEND_EMAIL_HAVING_MORE_THAN_10_MB_ATTACHMENT_IN_TOTAL, 'files']])) return
    const url = getUploadedAddress(await this.acceptedReply('upload', uploadPublicFile(file), UPLOAD_REPORT))
    if (url) this.fileUrl.push({ url, size })
  }

  removeAttachment(address: string): void {
    this.fileUrl = this.fileUrl.filter(({ url }) => url !== address)
  }

  /** Whether the service has accepted the campaign. It does not leave while an attachment is on its way. */
  async sendSMSConfirmation(): Promise<boolean> {
    if (this.isPending('upload') || !validateForm([...this.recipientChecks(), ...this.textChecks()])) return false
    const { campaign, channel } = this
    const { missing } = this.contacts
    const first = async () => !missing.length || confirmWarning([QUESTIONS[channel], ...missing])
    return Boolean(
      await this.sendWrite(this.write, () => DataService.postMSGRequest(`v1/send${channel}`, campaign), {
        beforeRequest: first,
      }),
    )
  }

  private recipientChecks(): Check[] {
    const { others, sentToOwner, sentToTenant } = this.reply
    if (this.isTyped) {
      const wrong = numbersIn(others).filter((number) => !CONSTANTS.PHONE.test(number))
      return [
        [!this.reach, LANG.PLEASE_ENTER_VALID_MOBILE_NUMBER, 'others'],
        [wrong.length, `${LANG.NOT_VALID_MOBILE_NUMBER}: ${wrong.join(', ')}`, 'others'],
      ]
    }
    return [
      [!sentToOwner && !sentToTenant, LANG.PLEASE_SELECT_OWNER_OR_TENANT, 'sentToOwner'],
      [!this.units.length, LANG.PLEASE_SELECT_UNIT_OR_TOWER_OR_CLUSTER, 'recipients'],
      [!this.reach, LANG.NOBODY_CAN_BE_REACHED, 'recipients'],
    ]
  }

  private textChecks(): Check[] {
    const { subject, message } = this.reply
    const isSms = this.channel === 'sms'
    return [
      [!isSms && !subject, LANG.PLEASE_ENTER_SUBJECT, 'subject'],
      [!message, LANG.PLEASE_ENTER_MESSAGE, 'message'],
      [isSms && this.smsCount.msgCount > MAX_PARTS, LANG.PLEASE_LIMIT_THE_MESSAGE_SMS_COUNT_LESS_THAN, 'message'],
    ]
  }
}

import { RecipientsController } from '@/admin/communication/recipients/RecipientsController'
import { uploadPublicFile, UPLOAD_OPTIONS, getUploadedFileAddress } from '@/common/files/publicUpload'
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
import { findContacts, parsePhoneNumbers, type Channel, type OccupantChoice } from '../contacts'
import { getSMSCharCount, MAX_SMS_PARTS } from './smsParts'

export interface CampaignForm extends OccupantChoice {
  /** 'User': chosen units, towers and cluster. 'All': all units (only e-mail). 'Others': typed numbers (only SMS). */
  messageBy: 'User' | 'All' | 'Others'
  others: string
  subject: string
  message: string
}

const MAX_ATTACHMENTS_KB = 10 * 1024

const MISSING_CONTACT_QUESTIONS = {
  sms: LANG.FOLLOWING_UNIT_HAS_NO_PHONE_MOBILE_NUMBER_DO_YOU_WANT_TO_CONTINUE,
  email: LANG.FOLLOWING_UNIT_HAS_NO_EMAIL_DO_YOU_WANT_TO_CONTINUE,
}

const createEmptyForm = (channel: Channel): CampaignForm => ({
  messageBy: 'User',
  sentToOwner: true,
  sentToTenant: channel === 'email',
  others: '',
  subject: '',
  message: '',
})

/** The form of a campaign, which sends one text to many recipients by SMS or by e-mail. */
export class CampaignComposerController extends Controller {
  readonly recipients = this.addController(new RecipientsController())
  reply: CampaignForm
  /** Sizes are in KB. */
  fileUrl: { url: string; size: number }[] = []

  constructor(readonly channel: Channel) {
    super()
    this.reply = createEmptyForm(channel)
  }

  /** True from the click on "Send" until the reply, also during a confirmation. The form is locked meanwhile. */
  get isSending(): boolean {
    return this.isPending(this.sendActionId)
  }

  get hasTypedNumbers(): boolean {
    return this.reply.messageBy === 'Others'
  }

  get contacts() {
    return findContacts(this.units, this.channel, this.reply)
  }

  /** Counts the phone numbers or addresses that the campaign goes to, not the chosen units. */
  get recipientCount(): number {
    return Object.keys(this.recipientContacts).length
  }

  get smsLength() {
    return getSMSCharCount(this.reply.message)
  }

  get fileSizeTotal(): number {
    return sumAmounts(this.fileUrl.map(({ size }) => size))
  }

  private get units(): UserEntry[] {
    if (this.hasTypedNumbers) return []
    return this.reply.messageBy === 'All' ? (globalCons.users ?? []) : this.recipients.selectedUnits
  }

  /** The name of the pending request. It differs for each campaign, so that several can be sent at the same time. */
  private get sendActionId(): string {
    return `send ${JSON.stringify([this.reply, this.recipients.selection])}`
  }

  private get requestBody() {
    const { subject, message, sentToOwner, sentToTenant } = this.reply
    return {
      customer_id: getSignedInUser().societyId,
      ...{ subject, message, sentToOwner, sentToTenant },
      isset_user_id: !this.hasTypedNumbers,
      [this.channel === 'sms' ? 'numbers' : 'email_ids']: this.recipientContacts,
      file_urls: this.fileUrl.map(({ url }) => url),
    }
  }

  private get recipientContacts(): string[] | Record<string, string> {
    return this.hasTypedNumbers ? parsePhoneNumbers(this.reply.others) : this.contacts.contactsByRecipient
  }

  reset(): void {
    this.cancelReadsAndTimers('upload')
    this.reply = createEmptyForm(this.channel)
    this.fileUrl = []
    this.recipients.clearSelection()
  }

  async setFiles(file: File): Promise<void> {
    const size = roundAmount(file.size / 1024)
    const isTooLarge = sumAmounts([this.fileSizeTotal, size]) > MAX_ATTACHMENTS_KB
    if (!validateForm([[isTooLarge, LANG.CANNOT_SEND_EMAIL_HAVING_MORE_THAN_10_MB_ATTACHMENT_IN_TOTAL, 'files']]))
      return
    const url = getUploadedFileAddress(await this.getAcceptedReply('upload', uploadPublicFile(file), UPLOAD_OPTIONS))
    if (url) this.fileUrl.push({ url, size })
  }

  removeAttachment(address: string): void {
    this.fileUrl = this.fileUrl.filter(({ url }) => url !== address)
  }

  /** Returns whether the service has accepted the campaign. Nothing is sent while an attachment is being uploaded. */
  async sendSMSConfirmation(): Promise<boolean> {
    if (this.isPending('upload') || !validateForm([...this.createRecipientChecks(), ...this.createTextChecks()]))
      return false
    const { requestBody, channel } = this
    const { missingContactTexts } = this.contacts
    const confirmMissingContacts = async () =>
      !missingContactTexts.length || confirmWarning([MISSING_CONTACT_QUESTIONS[channel], ...missingContactTexts])
    return Boolean(
      await this.sendWrite(this.sendActionId, () => DataService.postMSGRequest(`v1/send${channel}`, requestBody), {
        beforeRequest: confirmMissingContacts,
      }),
    )
  }

  private createRecipientChecks(): Check[] {
    const { others, sentToOwner, sentToTenant } = this.reply
    if (this.hasTypedNumbers) {
      const invalidNumbers = parsePhoneNumbers(others).filter((number) => !CONSTANTS.PHONE.test(number))
      return [
        [!this.recipientCount, LANG.PLEASE_ENTER_VALID_MOBILE_NUMBER, 'others'],
        [invalidNumbers.length, `${LANG.NOT_VALID_MOBILE_NUMBER}: ${invalidNumbers.join(', ')}`, 'others'],
      ]
    }
    return [
      [!sentToOwner && !sentToTenant, LANG.PLEASE_SELECT_OWNER_OR_TENANT, 'sentToOwner'],
      [!this.units.length, LANG.PLEASE_SELECT_UNIT_OR_TOWER_OR_CLUSTER, 'recipients'],
      [!this.recipientCount, LANG.NOBODY_CAN_BE_REACHED, 'recipients'],
    ]
  }

  private createTextChecks(): Check[] {
    const { subject, message } = this.reply
    const isSms = this.channel === 'sms'
    return [
      [!isSms && !subject, LANG.PLEASE_ENTER_SUBJECT, 'subject'],
      [!message, LANG.PLEASE_ENTER_MESSAGE, 'message'],
      [isSms && this.smsLength.msgCount > MAX_SMS_PARTS, LANG.PLEASE_LIMIT_THE_MESSAGE_SMS_COUNT_LESS_THAN, 'message'],
    ]
  }
}

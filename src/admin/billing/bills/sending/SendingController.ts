import type { Bill } from '@/admin/books/bill'
import { parseJsonObject } from '@/common/format/parseJson'
import { encodedPath, withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { confirmWarning } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import type { BillingForm } from '../BillingForm'
import { BILL_WRITE_OPTIONS } from '../billRecord'

const SMS_CHANNEL = {
  path: 'sendSmsForInvoice',
  question: LANG.DO_YOU_WANT_TO_SEND_SMS,
  planMissingText: LANG['PLEASE_SELECT_BILL_PLAN._SMS_OF_ALL_BILL_PLAN_IS_NOT_AVAILABLE'],
}

const EMAIL_CHANNEL = {
  path: 'sendEmailForInvoice',
  question: LANG.DO_YOU_WANT_TO_SEND_EMAIL,
  planMissingText: LANG['PLEASE_SELECT_BILL_PLAN._EMAIL_OF_ALL_BILL_PLAN_IS_NOT_AVAILABLE'],
}

type Channel = typeof SMS_CHANNEL

const createSendPath = ({ path }: Channel, { billing_month, user_id, bill_type }: Bill) =>
  withQuery(path + encodedPath`/${billing_month}/tower/${user_id}`, { bill_type: bill_type || undefined })

export class SendingController extends Controller {
  constructor(private readonly billingForm: BillingForm) {
    super()
  }

  sendSMS(bill: Bill): Promise<void> {
    return this.requestBillSending(createSendPath(SMS_CHANNEL, bill))
  }

  sendEmail(bill: Bill): Promise<void> {
    return this.requestBillSending(createSendPath(EMAIL_CHANNEL, bill))
  }

  sendBill({ billing_month, user_id }: Bill): Promise<void> {
    return this.requestBillSending(encodedPath`sendBilltoUser/${billing_month}/${user_id}`)
  }

  sendInvoiceSMS(): Promise<void> {
    return this.sendInvoices(SMS_CHANNEL)
  }

  sendInvoiceEmail(): Promise<void> {
    return this.sendInvoices(EMAIL_CHANNEL)
  }

  private async sendInvoices(channel: Channel): Promise<void> {
    const { billCycle, bill_type, isPlanMissing, units, selectedItem, towerOrCluster } = this.billingForm
    const isComplete = validateForm([
      [isPlanMissing, channel.planMissingText, 'plan'],
      [!billCycle, LANG.BILL_MONTH_TO_SEND_NEEDED, 'billing_month'],
      [!towerOrCluster, LANG.PLEASE_SELECT_TOWER, 'tower'],
    ])
    if (!isComplete) return

    const question = `${channel.question} ${units.tower ? LANG.TO_TOWER : LANG.TO_CLUSTER_BLOCK} ${towerOrCluster}?`
    if (!selectedItem && !(await confirmWarning([question]))) return
    const path =
      channel.path +
      encodedPath`/${billCycle!.cycle}/${towerOrCluster}` +
      (selectedItem ? encodedPath`/${selectedItem.id}` : '')
    const isCluster = Boolean(units.cluster && !units.tower)
    await this.requestBillSending(withQuery(path, { bill_type, cluster: isCluster || undefined }))
  }

  /**
   * `sendWrite` ignores a write while another one with the same name is running. The path is used as the name, so that
   * a double click sends a bill only once, but other bills can be sent at the same time.
   */
  private async requestBillSending(path: string): Promise<void> {
    const reply = await this.sendWrite(path, () => DataService.getRequest(path), {
      ...BILL_WRITE_OPTIONS,
      isAccepted: ({ status }: ApiReply) => status === 'success' || status === 'warning',
      successText: ({ status, message }) => (status === 'success' ? message : ''),
      failureText: (reply) => getRefusalReasons({ ...reply, data: parseJsonObject(reply.data) }),
    })
    if (reply?.status === 'warning') popupMsg({ warning: reply.message || LANG.NOT_ACCEPTED })
  }
}

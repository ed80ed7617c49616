import type { Bill } from '@/admin/books/bill'
import { parseJsonObject } from '@/common/format/decoded'
import { encodedPath, withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRefusalReasons } from '@/common/society/reasonsOf'
import { confirmWarning } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import type { BillingForm } from '../BillingForm'
import { BY_UNIT } from '../billRecord'

const SMS = {
  path: 'sendSmsForInvoice',
  question: LANG.DO_YOU_WANT_TO_SEND_SMS,
  planNeeded: LANG['PLEASE_SELECT_BILL_PLAN._SMS_OF_ALL_BILL_PLAN_IS_NOT_AVAILABLE'],
}

const EMAIL = {
  path: 'sendEmailForInvoice',
  question: LANG.DO_YOU_WANT_TO_SEND_EMAIL,
  planNeeded: LANG['PLEASE_SELECT_BILL_PLAN._EMAIL_OF_ALL_BILL_PLAN_IS_NOT_AVAILABLE'],
}

type Channel = typeof SMS

const pathFor = ({ path }: Channel, { billing_month, user_id, bill_type }: Bill) =>
  withQuery(path + encodedPath`/${billing_month}/tower/${user_id}`, { bill_type: bill_type || undefined })

/** Has the service send bills to the residents. */
export class SendingController extends Controller {
  constructor(private readonly form: BillingForm) {
    super()
  }

  sendSMS(bill: Bill): Promise<void> {
    return this.ask(pathFor(SMS, bill))
  }

  sendEmail(bill: Bill): Promise<void> {
    return this.ask(pathFor(EMAIL, bill))
  }

  sendBill({ billing_month, user_id }: Bill): Promise<void> {
    return this.ask(encodedPath`sendBilltoUser/${billing_month}/${user_id}`)
  }

  sendInvoiceSMS(): Promise<void> {
    return this.sendInvoices(SMS)
  }

  sendInvoiceEmail(): Promise<void> {
    return this.sendInvoices(EMAIL)
  }

  private async sendInvoices(channel: Channel): Promise<void> {
    const { billCycle, bill_type, lacksPlan, units, selectedItem, area } = this.form
    const isComplete = validateForm([
      [lacksPlan, channel.planNeeded, 'plan'],
      [!billCycle, LANG.BILL_MONTH_TO_SEND_NEEDED, 'billing_month'],
      [!area, LANG.PLEASE_SELECT_TOWER, 'tower'],
    ])
    if (!isComplete) return

    const question = `${channel.question} ${units.tower ? LANG.TO_TOWER : LANG.TO_CLUSTER_BLOCK} ${area}?`
    if (!selectedItem && !(await confirmWarning([question]))) return
    const path =
      channel.path + encodedPath`/${billCycle!.cycle}/${area}` + (selectedItem ? encodedPath`/${selectedItem.id}` : '')
    // A unit's own tower stands in for one that is not chosen. The service must not take it for a cluster.
    const isCluster = Boolean(units.cluster && !units.tower)
    await this.ask(withQuery(path, { bill_type, cluster: isCluster || undefined }))
  }

  /** The path names the write, so a double press sends once while another bill can be sent meanwhile. */
  private async ask(path: string): Promise<void> {
    const reply = await this.sendWrite(path, () => DataService.getRequest(path), {
      ...BY_UNIT,
      isAccepted: ({ status }: ApiReply) => status === 'success' || status === 'warning',
      successText: ({ status, message }) => (status === 'success' ? message : ''),
      failureText: (reply) => getRefusalReasons({ ...reply, data: parseJsonObject(reply.data) }),
    })
    if (reply?.status === 'warning') popupMsg({ warning: reply.message || LANG.NOT_ACCEPTED })
  }
}

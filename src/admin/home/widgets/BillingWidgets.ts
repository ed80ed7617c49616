import { isSuccess, type ApiReply } from '@/common/http/reply'
import { Widgets } from './Widgets'

/** What was billed, collected and is still due. */
export class BillingWidgets extends Widgets {
  getAgeSummaryData: object[] = []
  showBillChrt = false
  billCollection: object[] = []
  /** The service's reason, shown in place of the rows. */
  billCollectionMsg = ''

  /** Is handed the invoice summary's reply, so that one request feeds two components. */
  getBillingAndCollection(reply: ApiReply<object[]>): void {
    this.billCollection = (isSuccess(reply) && reply.data) || []
    this.billCollectionMsg = (!isSuccess(reply) && reply.message) || ''
  }

  filterBillPlan(): Promise<void> {
    return this.host.run('invoiceSummary')
  }
}

import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { showDetail } from '@/common/ui/dialogs/details'

/** Shows the last bill or the last payment of a unit in a dialog. `id` is the id of the unit's user. */
export class LastRecords extends Controller {
  openLastPayment(id: number): Promise<void> {
    return this.loadAndShowRecord(LANG.LAST_PAYMENT_DETAIL, encodedPath`lastPaymentById/${id}`)
  }

  openLastBill(id: number): Promise<void> {
    return this.loadAndShowRecord(LANG.LAST_BILL_DETAIL, encodedPath`lastBillById/${id}`)
  }

  protected async loadAndShowRecord(heading: string, path: string): Promise<void> {
    const reply = await this.getAcceptedReply('dialog', DataService.getRequest<ApiReply | object[]>(path))
    if (reply) void showDetail(heading, Array.isArray(reply) ? (reply[0] ?? {}) : reply)
  }
}

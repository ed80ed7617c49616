/*
 * Lists a unit's payments and those not yet cleared, and opens the receipt of a single payment.
 * Both lists go through `requestUnitPayments`, which limits every request to the signed-in user's
 * unit and parses the rows. The receipt takes another path: `showPayment` stores an id, and the
 * record then loads that payment by it. At the start, only the payments and the banks are loaded,
 * while the uncleared ones wait for a search.
 */
import { banks } from '@/admin/books/bank'
import { parsePayment, type Payment } from '@/admin/books/payment'
import { loadPayments } from '@/admin/books/paymentRequests'
import { parsePaymentForReceipt } from '@/admin/documents/receipt/parsePaymentForReceipt'
import type { PaymentRow } from '@/admin/payments/paymentRow'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { ViewStack } from '@/admin/shell/ViewStack'
import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { LoadedList } from '@/common/ui/lists/LoadedList'

const VIEW_HEADINGS = {
  read: LANG.PAYMENTS,
  receipt: LANG.RECEIPT,
  uncleared: LANG.UNCLEARED_PAYMENTS,
  statement: LANG.HOUSE_STATEMENT,
}

/** The payments of the signed-in resident's unit. They can't be changed here. */
export class PaymentController extends AdminScreen {
  readonly page = this.addController(new ViewStack(this.shell, VIEW_HEADINGS))
  readonly list = this.addController(new LoadedList<PaymentRow>(() => this.requestUnitPayments('getpayments')))
  readonly unCleared = this.addController(
    new LoadedList<PaymentRow, { mode?: string; status: string }>((search) =>
      this.requestUnitPayments('getparkedpayments', search),
    ),
  )
  /**
   * The service replies with a list even for one id, so the first row is taken. An empty list
   * gives `undefined`.
   */
  readonly payment = this.addController(
    new LoadedRecord(
      () => loadPayments({ id: this.openedPaymentId }),
      (reply) => parseListReply<object>(reply).rows.map(parsePaymentForReceipt)[0],
    ),
  )
  private openedPaymentId?: number

  override start(): void {
    void this.getPayments()
    // The payments don't wait for the banks, and a failure to load the banks doesn't disturb the
    // screen.
    void ignoreFailure(banks.load())
  }

  async getPayments(): Promise<void> {
    await this.list.load()
  }

  async showPayment({ id }: Payment): Promise<void> {
    // Must be set before `load()`, whose request reads the id from this field.
    this.openedPaymentId = id
    this.page.show('receipt')
    await this.payment.load()
  }

  async searchPayParking(mode: string | undefined, status: string): Promise<void> {
    await this.unCleared.load({ mode, status })
  }

  private async requestUnitPayments(path: string, query?: Query): Promise<unknown> {
    const flat_no_x = this.sessionValue('flat_no')
    // Without a unit, the service would return the payments of the whole society.
    if (!flat_no_x) return []
    // The unit comes after the spread, so no search value can replace it.
    const reply = await DataService.getPMTRequest(DataService.societyPath(path), { ...query, flat_no_x })
    // A reply that isn't a list is passed on unchanged, so that the list receives the service's
    // own answer and not an empty result.
    return containsList(reply) ? parseListReply<object>(reply).rows.map(parsePayment) : reply
  }
}

import { markRaw } from 'vue'
import { getBillTotal, type Bill } from '@/admin/books/bill'
import { sumAmounts } from '@/common/format/money'
import { encodedPath, withQuery } from '@/common/http/address'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { Table } from '@/common/ui/lists/Table'
import { popupMsg } from '@/common/ui/messages'
import type { BillingForm } from '../BillingForm'
import { getBills } from '../list/billSearch'
import type { Run } from '../run/BillRunController'

const PAGE_SIZE = 50

/** The bills that are drawn as documents: one, those of a month, or a preview. */
export class ShownBillsController extends Controller {
  bills: readonly Bill[] = []
  /** The run that they preview. */
  run?: Run
  /** Why the one bill that was asked for is not there. */
  failure?: string
  readonly table = new Table(() => this.bills, { count: PAGE_SIZE })
  private billId?: number

  get isPreview(): boolean {
    return Boolean(this.run)
  }

  get total(): number {
    return sumAmounts(this.bills.map(getBillTotal))
  }

  show(bills: readonly Bill[], run?: Run): void {
    this.cancelPending('bills')
    Object.assign(this, { bills: markRaw(bills), run, failure: undefined })
    this.table.count = PAGE_SIZE
    this.table.goTo(1)
  }

  showAll(): void {
    this.table.count = Infinity
  }

  /** Without an id, tries the last one again. */
  async showBill(id = this.billId): Promise<void> {
    this.billId = id
    this.show([])
    const outcome = await this.replyOrReason('bills', getBills(encodedPath`bill/${id ?? ''}`), containsList)
    if (!outcome) return
    this.show(parseListReply<Bill>(outcome.reply).rows)
    this.failure = outcome.reason
  }

  /** Whether the form's month has bills, which are then the ones shown. */
  async showBills({ billCycle, units, area, sentPlan }: BillingForm): Promise<boolean> {
    const isComplete = validateForm([
      [!billCycle, LANG.PLEASE_SELECT_BILLING_MONTH, 'billing_month'],
      [!area, LANG.PLEASE_SELECT_TOWER, 'tower'],
    ])
    if (!isComplete) return false

    const path =
      encodedPath`getBillsByBillingMonth/${billCycle!.cycle}/${area}/bill` +
      (units.unit ? encodedPath`/${units.unit}` : '')
    const reply = await this.acceptedReply('bills', getBills(withQuery(path, { bill_type: sentPlan })), {
      isAccepted: containsList,
    })
    if (!reply) return false
    this.show(parseListReply<Bill>(reply).rows)
    if (!this.bills.length) popupMsg({ info: LANG.NO_RECORD_FOUND_FOR_GIVEN_INPUTS })
    return this.bills.length > 0
  }
}

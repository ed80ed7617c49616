/*
 * Holds the bills that are shown as documents, with their table, their total and the reason for a
 * failed load. Bills enter through `setBills`, which is called by the two loading methods and can
 * also take a preview together with its run. The loading methods read under the name 'bills', and
 * `setBills` cancels reads of that name, so a late reply doesn't replace bills that were set after
 * its request.
 */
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
import { loadBills } from '../list/billSearch'
import type { BillRun } from '../run/BillRunController'

const PAGE_SIZE = 50

/** The bills that are shown as documents: a single bill, the bills of a month, or a preview. */
export class ShownBillsController extends Controller {
  bills: readonly Bill[] = []
  /** The bill run that would generate the shown bills. Only set if these are a preview. */
  previewedRun?: BillRun
  failureReason?: string
  readonly table = new Table(() => this.bills, { pageSize: PAGE_SIZE })
  private billId?: number

  get isPreview(): boolean {
    return Boolean(this.previewedRun)
  }

  get total(): number {
    return sumAmounts(this.bills.map(getBillTotal))
  }

  /**
   * `markRaw` keeps Vue from making the bills reactive. The screen can follow a replaced array but
   * not a change inside it, so pass a new array here. The page size is reset too, which ends the
   * effect of `showAll`.
   */
  setBills(bills: readonly Bill[], previewedRun?: BillRun): void {
    this.cancelReadsAndTimers('bills')
    Object.assign(this, { bills: markRaw(bills), previewedRun, failureReason: undefined })
    this.table.pageSize = PAGE_SIZE
    this.table.goToPage(1)
  }

  showAll(): void {
    this.table.pageSize = Infinity
  }

  /**
   * Without an argument, the bill that was requested last is loaded again, for example after a
   * failure.
   */
  async showBill(id = this.billId): Promise<void> {
    this.billId = id
    // Empties the display before loading, so the previous bill isn't shown meanwhile. It must come
    // before the request, because it cancels reads named 'bills'.
    this.setBills([])
    const outcome = await this.getReplyOrFailureReason('bills', loadBills(encodedPath`bill/${id ?? ''}`), containsList)
    if (!outcome) return
    this.setBills(parseListReply<Bill>(outcome.reply).rows)
    // Must follow `setBills`, which clears the reason.
    this.failureReason = outcome.reason
  }

  /** Loads and shows the bills of the form's month. Returns whether there are any. */
  async showBills({ billCycle, units, towerOrCluster, planForRequest }: BillingForm): Promise<boolean> {
    const isComplete = validateForm([
      [!billCycle, LANG.PLEASE_SELECT_BILLING_MONTH, 'billing_month'],
      [!towerOrCluster, LANG.PLEASE_SELECT_TOWER, 'tower'],
    ])
    if (!isComplete) return false

    const path =
      encodedPath`getBillsByBillingMonth/${billCycle!.cycle}/${towerOrCluster}/bill` +
      (units.unit ? encodedPath`/${units.unit}` : '')
    const reply = await this.getAcceptedReply('bills', loadBills(withQuery(path, { bill_type: planForRequest })), {
      isAccepted: containsList,
    })
    // Without an accepted reply, the bills shown before stay as they are.
    if (!reply) return false
    this.setBills(parseListReply<Bill>(reply).rows)
    if (!this.bills.length) popupMsg({ info: LANG.NO_RECORD_FOUND_FOR_GIVEN_INPUTS })
    return this.bills.length > 0
  }
}

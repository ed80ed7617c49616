import { billChoice, type Bill } from '@/admin/books/bill'
import { planNameOf } from '@/admin/books/usablePlans'
import { BillService } from '@/admin/services/BillService'
import { decodedList } from '@/common/format/decoded'
import { at, withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError, messageOf, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { reasonsOf } from '@/common/society/reasonsOf'
import { unitLabel } from '@/common/society/records'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import { BY_UNIT } from '../billRecord'
import type { BillListController } from '../list/BillListController'

export const CATCH_UP_MS = 3000

/** A bill with an e-invoice is deleted only if the tax portal cancels that. */
type Refusal = ApiReply<{ message?: string; error_data?: { ErrorDetails?: { error_message?: string }[] } } | null>

const detailsOf = ({ data }: Refusal) =>
  [...decodedList(data?.error_data?.ErrorDetails).map((detail) => detail.error_message), data?.message].flatMap(
    (line) => line || [],
  )

/** The bills that the service could not delete. */
const leftOf = ({ data }: ApiReply) => Object.values((data as { err?: object } | undefined)?.err ?? [])

export async function askForRemarks(
  heading: string,
  remove: (remarks: string) => Promise<boolean>,
  which?: { lines: string[]; note?: string },
): Promise<void> {
  await ask({
    heading,
    ...which,
    fields: { remarks: { type: 'lines', label: LANG.PLEASE_ENTER_REMARKS_COMPULSORY } },
    ok: LANG.DELETE,
    danger: true,
    save: ({ remarks }) => passes([[!remarks, LANG.REMARKS_IS_COMPULSORY, 'remarks']]) && remove(remarks),
  })
}

export class BillDeletionController extends Controller {
  constructor(private readonly list: BillListController) {
    super()
  }

  openConfirm(bill: Bill): Promise<void> {
    const heading = fill(LANG.DELETE_BILL_OF_UNIT, { month: bill.billing_month, unit: unitLabel(bill) })
    // A unit has a bill on each of its plans.
    const line = [planNameOf(bill.bill_type), billChoice(bill).label].filter(Boolean).join(' · ')
    return askForRemarks(heading, (remarks) => this.deleteBillById(bill, remarks), { lines: [line] })
  }

  openDeleteBillsConfirm(bills: readonly Bill[]): Promise<void> {
    const which = { lines: [fill(LANG.COUNT_SELECTED, { count: bills.length })], note: bills.map(unitLabel).join(', ') }
    return askForRemarks(LANG.DELETE_SELECTED_BILLS, (remarks) => this.deleteSelectedBills(bills, remarks), which)
  }

  private async deleteBillById(bill: Bill, remarks: string): Promise<boolean> {
    const outcome = (reply: Refusal) => `${messageOf(reply) ?? ''} ${LANG.FOR_UNIT_NO} ${unitLabel(bill)}`
    const reply = await this.send(
      `delete ${bill.id}`,
      () => DataService.getRequest<Refusal>(at`deleteBill/${bill.id}`, { remarks }),
      {
        success: outcome,
        failure: (reply) => [outcome(reply), ...detailsOf(reply)],
        unanswered: BY_UNIT.unanswered,
      },
    )
    if (!reply) return false
    this.list.drop([bill])
    this.list.reloadAfter(CATCH_UP_MS)
    return true
  }

  private async deleteSelectedBills(bills: readonly Bill[], remarks: string): Promise<boolean> {
    const path = withQuery('deleteBills', { 'ids[]': bills.map(({ id }) => id), remarks })
    const reply = await this.send(path, () => BillService.deleteBills(path), {
      ...BY_UNIT,
      accepted: (reply) => isNoError(reply) || leftOf(reply).length > 0,
      success: (reply) => (leftOf(reply).length ? '' : messageOf(reply)),
    })
    if (!reply) return false
    const left = leftOf(reply)
    this.list.table.picked = this.list.table.picked.filter(({ id }) => bills.every((bill) => bill.id !== id))
    if (left.length) popupMsg({ warning: messageOf(reply) ?? LANG.NOT_ACCEPTED, multiError: reasonsOf({ data: left }) })
    else this.list.drop(bills)
    this.list.reloadAfter(CATCH_UP_MS)
    return true
  }
}

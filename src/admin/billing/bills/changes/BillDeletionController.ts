import { toBillChoice, type Bill } from '@/admin/books/bill'
import { getPlanName } from '@/admin/books/usablePlans'
import { BillService } from '@/admin/services/BillService'
import { parseJsonList } from '@/common/format/decoded'
import { encodedPath, withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRefusalReasons } from '@/common/society/reasonsOf'
import { getUnitLabel } from '@/common/society/records'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import { BY_UNIT } from '../billRecord'
import type { BillListController } from '../list/BillListController'

export const CATCH_UP_MS = 3000

/** A bill with an e-invoice is deleted only if the tax portal cancels that. */
type Refusal = ApiReply<{ message?: string; error_data?: { ErrorDetails?: { error_message?: string }[] } } | null>

const detailsOf = ({ data }: Refusal) =>
  [...parseJsonList(data?.error_data?.ErrorDetails).map((detail) => detail.error_message), data?.message].flatMap(
    (line) => line || [],
  )

/** The bills that the service could not delete. */
const leftOf = ({ data }: ApiReply) => Object.values((data as { err?: object } | undefined)?.err ?? [])

export async function askForRemarks(
  heading: string,
  remove: (remarks: string) => Promise<boolean>,
  which?: { lines: string[]; note?: string },
): Promise<void> {
  await askQuestion({
    heading,
    ...which,
    fields: { remarks: { type: 'lines', label: LANG.PLEASE_ENTER_REMARKS_COMPULSORY } },
    okLabel: LANG.DELETE,
    isDangerous: true,
    onSave: ({ remarks }) => validateForm([[!remarks, LANG.REMARKS_IS_COMPULSORY, 'remarks']]) && remove(remarks),
  })
}

export class BillDeletionController extends Controller {
  constructor(private readonly list: BillListController) {
    super()
  }

  openConfirm(bill: Bill): Promise<void> {
    const heading = fill(LANG.DELETE_BILL_OF_UNIT, { month: bill.billing_month, unit: getUnitLabel(bill) })
    // A unit has a bill on each of its plans.
    const line = [getPlanName(bill.bill_type), toBillChoice(bill).label].filter(Boolean).join(' · ')
    return askForRemarks(heading, (remarks) => this.deleteBillById(bill, remarks), { lines: [line] })
  }

  openDeleteBillsConfirm(bills: readonly Bill[]): Promise<void> {
    const which = {
      lines: [fill(LANG.COUNT_SELECTED, { count: bills.length })],
      note: bills.map(getUnitLabel).join(', '),
    }
    return askForRemarks(LANG.DELETE_SELECTED_BILLS, (remarks) => this.deleteSelectedBills(bills, remarks), which)
  }

  private async deleteBillById(bill: Bill, remarks: string): Promise<boolean> {
    const outcome = (reply: Refusal) => `${getReplyMessage(reply) ?? ''} ${LANG.FOR_UNIT_NO} ${getUnitLabel(bill)}`
    const reply = await this.sendWrite(
      `delete ${bill.id}`,
      () => DataService.getRequest<Refusal>(encodedPath`deleteBill/${bill.id}`, { remarks }),
      {
        successText: outcome,
        failureText: (reply) => [outcome(reply), ...detailsOf(reply)],
        fallbackText: BY_UNIT.fallbackText,
      },
    )
    if (!reply) return false
    this.list.drop([bill])
    this.list.reloadAfter(CATCH_UP_MS)
    return true
  }

  private async deleteSelectedBills(bills: readonly Bill[], remarks: string): Promise<boolean> {
    const path = withQuery('deleteBills', { 'ids[]': bills.map(({ id }) => id), remarks })
    const reply = await this.sendWrite(path, () => BillService.deleteBills(path), {
      ...BY_UNIT,
      isAccepted: (reply) => isNoError(reply) || leftOf(reply).length > 0,
      successText: (reply) => (leftOf(reply).length ? '' : getReplyMessage(reply)),
    })
    if (!reply) return false
    const left = leftOf(reply)
    this.list.table.picked = this.list.table.picked.filter(({ id }) => bills.every((bill) => bill.id !== id))
    if (left.length)
      popupMsg({ warning: getReplyMessage(reply) ?? LANG.NOT_ACCEPTED, multiError: getRefusalReasons({ data: left }) })
    else this.list.drop(bills)
    this.list.reloadAfter(CATCH_UP_MS)
    return true
  }
}

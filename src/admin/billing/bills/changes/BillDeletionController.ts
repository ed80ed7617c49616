/*
 * Deletes a single bill or a selection, after a dialog that demands remarks. The two public
 * methods prepare the dialog's text and give `openDeletionDialog` a function that sends the
 * request with the remarks. A selection can be deleted in part, so its reply is judged differently
 * from that of a single bill. After an accepted request the list drops the bills at once, unless
 * some were refused, and a delayed reload follows in both cases.
 */
import { toBillChoice, type Bill } from '@/admin/books/bill'
import { getPlanName } from '@/admin/books/usablePlans'
import { BillService } from '@/admin/services/BillService'
import { parseJsonList } from '@/common/format/parseJson'
import { encodedPath, withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { getUnitLabel } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import { BILL_WRITE_OPTIONS } from '../billRecord'
import type { BillListController } from '../list/BillListController'

export const RELOAD_DELAY_MS = 3000

/** Before a bill is deleted, the tax portal must cancel its e-invoice. `data` contains the portal's errors. */
type DeletionReply = ApiReply<{ message?: string; error_data?: { ErrorDetails?: { error_message?: string }[] } } | null>

/**
 * Puts the messages of the single errors first and the general message last. `flatMap` drops
 * missing ones, because an empty array adds nothing: 'a', undefined and 'b' become 'a', 'b'.
 */
const getTaxPortalErrors = ({ data }: DeletionReply) =>
  [...parseJsonList(data?.error_data?.ErrorDetails).map((detail) => detail.error_message), data?.message].flatMap(
    (line) => line || [],
  )

/** Even a successful reply can list bills that were not deleted, each with the reason. */
const getDeletionErrors = ({ data }: ApiReply) => Object.values((data as { err?: object } | undefined)?.err ?? [])

/**
 * `deleteWithRemarks` runs only if remarks were entered. Its result, or the false of the failed
 * check, is what the prompt gets from `onSave`.
 */
export async function openDeletionDialog(
  heading: string,
  deleteWithRemarks: (remarks: string) => Promise<boolean>,
  content?: { lines: string[]; note?: string },
): Promise<void> {
  await openPrompt({
    heading,
    ...content,
    fields: { remarks: { type: 'lines', label: LANG.PLEASE_ENTER_REMARKS_COMPULSORY } },
    okLabel: LANG.DELETE,
    isDangerous: true,
    onSave: ({ remarks }) =>
      validateForm([[!remarks, LANG.REMARKS_IS_COMPULSORY, 'remarks']]) && deleteWithRemarks(remarks),
  })
}

export class BillDeletionController extends Controller {
  constructor(private readonly billList: BillListController) {
    super()
  }

  openConfirm(bill: Bill): Promise<void> {
    const heading = insertValues(LANG.DELETE_BILL_OF_UNIT, { month: bill.billing_month, unit: getUnitLabel(bill) })
    // The line contains the plan, because a unit gets a separate bill for each of its plans.
    const line = [getPlanName(bill.bill_type), toBillChoice(bill).label].filter(Boolean).join(' · ')
    return openDeletionDialog(heading, (remarks) => this.deleteBillById(bill, remarks), { lines: [line] })
  }

  openDeleteBillsConfirm(bills: readonly Bill[]): Promise<void> {
    const content = {
      lines: [insertValues(LANG.COUNT_SELECTED, { count: bills.length })],
      note: bills.map(getUnitLabel).join(', '),
    }
    return openDeletionDialog(
      LANG.DELETE_SELECTED_BILLS,
      (remarks) => this.deleteSelectedBills(bills, remarks),
      content,
    )
  }

  private async deleteBillById(bill: Bill, remarks: string): Promise<boolean> {
    const formatOutcome = (reply: DeletionReply) =>
      `${getReplyMessage(reply) ?? ''} ${LANG.FOR_UNIT_NO} ${getUnitLabel(bill)}`
    const reply = await this.sendWrite(
      `delete ${bill.id}`,
      () => DataService.getRequest<DeletionReply>(encodedPath`deleteBill/${bill.id}`, { remarks }),
      {
        successText: formatOutcome,
        // The first line names the unit, and the reasons of the tax portal follow, if there are
        // any.
        failureText: (reply) => [formatOutcome(reply), ...getTaxPortalErrors(reply)],
        fallbackText: BILL_WRITE_OPTIONS.fallbackText,
      },
    )
    if (!reply) return false
    this.billList.removeBills([bill])
    this.billList.scheduleReload(RELOAD_DELAY_MS)
    return true
  }

  private async deleteSelectedBills(bills: readonly Bill[], remarks: string): Promise<boolean> {
    // The complete path, with the ids and the remarks, is also the name under which `sendWrite`
    // runs the request.
    const path = withQuery('deleteBills', { 'ids[]': bills.map(({ id }) => id), remarks })
    const reply = await this.sendWrite(path, () => BillService.deleteBills(path), {
      ...BILL_WRITE_OPTIONS,
      // A reply that lists refused bills is accepted even if it reports an error, because the
      // other bills may be gone. If it were rejected, the code below would neither show the
      // reasons nor reload the list.
      isAccepted: (reply) => hasNoError(reply) || getDeletionErrors(reply).length > 0,
      // If bills were refused, the success text stays empty, since the warning below reports the
      // outcome.
      successText: (reply) => (getDeletionErrors(reply).length ? '' : getReplyMessage(reply)),
    })
    if (!reply) return false
    const errors = getDeletionErrors(reply)
    // Removes the requested bills from the selection, also those that were refused. If 3, 5 and 8
    // are picked and 5 and 8 were requested, 3 stays picked.
    this.billList.table.picked = this.billList.table.picked.filter(({ id }) => bills.every((bill) => bill.id !== id))
    if (errors.length)
      popupMsg({
        warning: getReplyMessage(reply) ?? LANG.NOT_ACCEPTED,
        multiError: getRefusalReasons({ data: errors }),
      })
    else this.billList.removeBills(bills)
    // After a partial deletion no rows were removed above, so this reload is what brings the list
    // up to date.
    this.billList.scheduleReload(RELOAD_DELAY_MS)
    return true
  }
}

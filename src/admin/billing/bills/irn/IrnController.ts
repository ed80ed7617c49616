import type { Bill } from '@/admin/books/bill'
import { createIrnMessages, type IrnOutcome } from '@/admin/books/eInvoice'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { confirmWarning } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUnitNumberPrefix } from '@/common/ui/inputs/unitChoice'
import { popupMsg } from '@/common/ui/messages'
import type { AdminBillController } from '../AdminBillController'

/** Requests reference numbers for e-invoices. The service gets them from the tax portal. */
export class IrnController extends Controller {
  constructor(private readonly screen: AdminBillController) {
    super()
  }

  async generateIRN({ id, bill_type }: Bill): Promise<void> {
    if (!id || !bill_type) return popupMsg({ error: LANG.NO_PARAMETERS_SELECTED })
    await this.callgenerateIRN(`bill ${id}`, { bill_ids: [id], bill_type, now: 1 })
  }

  /**
   * Requests e-invoice numbers for the bills that the form selects. Returns true if the service replied, even with an
   * error, because some bills may have new numbers.
   */
  async openGenerateIRNConfirm(): Promise<boolean> {
    const { bill_type, billCycle, units, selectedItem } = this.screen.billingForm
    const isComplete = validateForm([
      [!bill_type, LANG.SELECT_BILL_TYPE_FIRST, 'plan'],
      [!getUnitNumberPrefix(units), LANG.SELECT_EITHER_CLUSTER_TOWER_OR_UNIT, 'tower'],
    ])
    const body = {
      bill_type,
      billing_month: billCycle?.cycle,
      unit_like: units.tower || units.cluster,
      user_ids: selectedItem && [selectedItem.id],
    }
    return isComplete && this.callgenerateIRN('many', body)
  }

  private async callgenerateIRN(requestName: string, body: object): Promise<boolean> {
    if (this.isPending(requestName) || !(await confirmWarning([LANG.GENERATE_IRN_CONFIRM_MESSAGE]))) return false
    const request = () => DataService.postRequest<ApiReply<IrnOutcome & ApiReply>>('generateirn', body)
    const reply = await this.sendWrite(requestName, request, { isAccepted: () => true, successText: false })
    if (!reply) return false
    // `data` contains the result of the tax portal. Its status and message replace those of the service.
    const { status, message, ...outcome } = { ...reply, ...reply.data }
    popupMsg(createIrnMessages({ status, message, data: outcome as IrnOutcome }))
    void this.screen.billList.reloadSearch()
    return true
  }
}

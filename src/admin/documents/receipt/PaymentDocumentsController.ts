import { createIrnMessages, type IrnOutcome } from '@/admin/books/eInvoice'
import type { Payment } from '@/admin/books/payment'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { confirmWarning } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'

type PaymentReference = Partial<Pick<Payment, 'id' | 'bill_type'>>

/** Creates PDFs and e-invoices of payments. Each operation returns whether the payments should be loaded again. */
export class PaymentDocumentsController extends Controller {
  async generatePaymentReceipt(payment?: PaymentReference): Promise<boolean> {
    if (payment?.id) return this.createReceiptPdf(payment.id, 'panel')
    popupMsg({ error: LANG.SELECT_PAYMENT_FOR_PDF })
    return false
  }

  /** Shows each result as a toast. Otherwise, the person would have to close a dialog for every PDF. */
  async generatePaymentReceiptsForSelected(payments: readonly Pick<Payment, 'id'>[]): Promise<boolean> {
    if (!validateForm([[!payments.length, LANG.PLEASE_SELECT_INPUT]])) return false
    return (await Promise.all(payments.map(({ id }) => this.createReceiptPdf(String(id), 'snackbar')))).some(Boolean)
  }

  async generatePaymentIRN(payment?: PaymentReference): Promise<boolean> {
    if (!payment?.id) {
      popupMsg({ error: LANG.SELECT_PAYMENT_FOR_IRN })
      return false
    }
    if (!(await confirmWarning([LANG.GENERATE_IRN_CONFIRM_MESSAGE], LANG.WARNING))) return false
    const body = { ids: [payment.id], bill_type: payment.bill_type }
    const post = () => DataService.postPMTRequest<ApiReply<IrnOutcome>>(DataService.societyPath('generateirns'), body)
    const reply = await this.sendWrite(`irn ${payment.id}`, post, { isAccepted: () => true, successText: false })
    if (reply) popupMsg(createIrnMessages(reply))
    return Boolean(reply)
  }

  private async createReceiptPdf(id: number | string, place: 'panel' | 'snackbar'): Promise<boolean> {
    const post = () => DataService.postPMTRequest(DataService.societyPath('generatepaymentreceipts'), { ids: [id] })
    return Boolean(
      await this.sendWrite(`pdf ${id}`, post, {
        successText: LANG.PDF_GENERATED_OK,
        failureText: LANG.PDF_NOT_MADE,
        place,
      }),
    )
  }
}

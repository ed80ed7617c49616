import type { Payment } from '@/admin/books/payment'
import { PaymentDocumentsController } from '@/admin/documents/receipt/PaymentDocumentsController'
import { DataService } from '@/common/http/DataService'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { confirmWarning } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { PAYMENT_WRITE_OPTIONS } from '../paymentRow'
import type { PaymentListController } from './PaymentListController'

const RECEIPT_CHANNELS = {
  SMS: {
    path: 'sendpaymentsms',
    question: LANG.DO_YOU_WANT_TO_SEND_SMS,
    bulkQuestion: LANG.DO_YOU_WANT_TO_SEND_SMS_TO_ALL_SELECTED,
  },
  Email: {
    path: 'sendpaymentemail',
    question: LANG.DO_YOU_WANT_TO_SEND_EMAIL,
    bulkQuestion: LANG.DO_YOU_WANT_TO_SEND_EMAIL_TO_ALL_SELECTED,
  },
}

type Channel = keyof typeof RECEIPT_CHANNELS

const confirmSending = (...lines: string[]) => confirmWarning(lines, LANG.CONFIRMATION_FOR_ACTION)

export class ReceiptsController extends Controller {
  private readonly documentsController = this.addController(new PaymentDocumentsController())

  constructor(private readonly list: PaymentListController) {
    super()
  }

  async generatePdf(payment: Payment): Promise<void> {
    if (await this.documentsController.generatePaymentReceipt(payment)) await this.list.reload()
  }

  /** The payments stay selected, because the person usually downloads their PDFs next. */
  async generateReceiptPdfs(payments: readonly Payment[]): Promise<void> {
    if (!(await this.documentsController.generatePaymentReceiptsForSelected(payments))) return
    await this.list.reload()
    this.list.table.picked = this.list.pages.rows.filter((row) => payments.some(({ id }) => id === row.id))
  }

  async generateIrn(payment: Payment): Promise<void> {
    if (await this.documentsController.generatePaymentIRN(payment)) await this.list.reload()
  }

  async confirmAndSendReceipt(channel: Channel, { id }: Payment): Promise<void> {
    if (await confirmSending(RECEIPT_CHANNELS[channel].question)) await this.sendReceipt(channel, id, 'panel')
  }

  /** Shows each result as a toast. Otherwise, the person would have to close a panel for every payment. */
  async confirmAndSendReceipts(channel: Channel, payments: readonly Payment[]): Promise<void> {
    if (!validateForm([[!payments.length, LANG.PLEASE_SELECT_INPUT]])) return
    if (
      !(await confirmSending(
        RECEIPT_CHANNELS[channel].bulkQuestion,
        insertValues(LANG.COUNT_SELECTED, { count: payments.length }),
      ))
    )
      return
    await Promise.all(payments.map(({ id }) => this.sendReceipt(channel, String(id), 'snackbar')))
  }

  private sendReceipt(channel: Channel, id: number | string, place: 'panel' | 'snackbar') {
    const sendRequest = () =>
      DataService.postPMTRequest(DataService.societyPath(RECEIPT_CHANNELS[channel].path), { id })
    return this.sendWrite(`${channel} ${id}`, sendRequest, { ...PAYMENT_WRITE_OPTIONS, place })
  }
}

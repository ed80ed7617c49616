import type { Payment } from '@/admin/books/payment'
import { loadPayments } from '@/admin/books/paymentRequests'
import { today } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import { describePayment } from '../list/columns'
import type { PaymentListController } from '../list/PaymentListController'
import { loadCurrentPayment, PAYMENT_WRITE_OPTIONS } from '../paymentRow'

const FIELDS_NOT_IN_DISCOUNT = [
  'id',
  'sequence_no',
  'urn',
  'url',
  'charge_data',
  'status',
  'updated_at',
  'o_bank',
  'o_number',
  'o_date',
  // The tax and the ledger account belong to the payment, not to the discount.
  'tax',
  'account_to',
]

interface Discount {
  amount?: number
  remarks: string
}

/** A discount is stored as a credit note that contains most fields of the payment. */
const createDiscountCreditNote = (payment: Payment, { amount, remarks }: Discount) => ({
  ...Object.fromEntries(Object.entries(payment).filter(([name]) => !FIELDS_NOT_IN_DISCOUNT.includes(name))),
  amount,
  type: 'CREDIT',
  mode: 'CREDIT',
  reference_id: payment.id,
  transaction_date_time: today(),
  remarks: `Discount added, sequence no: ${payment.sequence_no}, amount: ${payment.amount}, ${remarks}`,
})

/** Deletes a payment, or adds a discount to it. */
export class PaymentChangesController extends Controller {
  constructor(private readonly list: PaymentListController) {
    super()
  }

  async openDelPaymentConfirm(payment: Payment): Promise<void> {
    await openPrompt({
      heading: insertValues(LANG.DELETE_PAYMENT_OF_UNIT, { unit: payment.flat_no }),
      lines: [describePayment(payment)],
      fields: { remarks: { type: 'lines', label: LANG.PLEASE_ENTER_REMARKS_COMPULSORY } },
      okLabel: LANG.DELETE,
      isDangerous: true,
      onSave: ({ remarks }) => this.deletePaymentById(payment, remarks),
    })
  }

  async openDiscountModal(payment: Payment): Promise<void> {
    if (!(await this.validateNoDiscount(payment))) return
    await openPrompt({
      heading: LANG.ADD_DISCOUNT,
      lines: [
        insertValues(LANG.DISCOUNT_AGAINST_PAYMENT, { sequence: payment.sequence_no ?? '' }),
        describePayment(payment),
      ],
      fields: { amount: { type: 'amount', label: LANG.AMOUNT }, remarks: { type: 'text', label: LANG.REMARKS } },
      note: LANG.ADD_DISCOUNT_TT,
      okLabel: LANG.SAVE,
      onSave: (discount) => this.addDiscount(payment, discount),
    })
  }

  private async validateNoDiscount({ id }: Payment): Promise<boolean> {
    const reply = await this.getAcceptedReply('discount', loadPayments({ reference_id: id }), {
      isAccepted: containsList,
    })
    const [existingDiscount] = parseListReply<Payment>(reply).rows
    if (existingDiscount) popupMsg({ warning: LANG.DISCOUNT_ALREADY_ADDED_SEQUENCE_NO + existingDiscount.sequence_no })
    return Boolean(reply && !existingDiscount)
  }

  private async deletePaymentById(payment: Payment, remarks: string): Promise<boolean> {
    if (!validateForm([[!remarks, LANG.REMARKS_IS_COMPULSORY, 'remarks']])) return false
    const sendDeletion = () =>
      DataService.deletePMTRequest(DataService.societyPath('deletepayment'), { id: payment.id, remarks })
    if (!(await this.sendWrite(`delete ${payment.id}`, sendDeletion, PAYMENT_WRITE_OPTIONS))) return false
    this.list.removeRowAndReloadLater(payment)
    return true
  }

  private async addDiscount(payment: Payment, discount: Discount): Promise<boolean> {
    const sendDiscountCreditNote = async () =>
      DataService.postPMTRequest(
        DataService.societyPath('addpayment'),
        createDiscountCreditNote(await loadCurrentPayment(payment), discount),
      )
    // A colleague may have added a discount since the form was opened.
    const beforeRequest = () => this.validateNoDiscount(payment)
    const sendOptions = {
      ...PAYMENT_WRITE_OPTIONS,
      beforeRequest,
      isRepeatable: true,
      failureText: getRefusalReasons,
      reloadAfterwards: this.list.reload,
    }
    return Boolean(await this.sendWrite(`discount ${payment.id}`, sendDiscountCreditNote, sendOptions))
  }
}

import { formatDate, today } from '@/common/format/dates'
import { parseAmount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt, type Answers, type Fields } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUnitLevelChoices, getUsersOfChosenUnits, getUserOfChosenUnit } from '@/common/ui/inputs/unitChoice'
import type { PaymentListController } from '../list/PaymentListController'
import { PAYMENT_WRITE_OPTIONS } from '../paymentRow'

/** `unit` is the text of a search. It is preset only if it is a complete unit number. */
const initPaymentRequest = (unit?: string) =>
  ({
    selectedResident: {
      type: 'search',
      label: LANG.UNIT,
      choices: () => getUnitLevelChoices('unit'),
      initialValue: getUserOfChosenUnit({ unit }) ? unit : undefined,
    },
    amount: { type: 'amount', label: LANG.AMOUNT },
    outstanding_date: { type: 'date', label: LANG.OUTSTANDING_DATE, initialValue: today() },
    due_date: { type: 'date', label: LANG.DUE_DATE, initialValue: today() },
    reason: {
      type: 'text',
      label: LANG.REASON,
      initialValue: `Payment ${formatDate(new Date(), 'MMM-YYYY')}`,
      wide: true,
    },
  }) satisfies Fields

type RequestForm = Answers<ReturnType<typeof initPaymentRequest>>

function createPaymentRequestBody(form: RequestForm) {
  const unit_no = String(form.selectedResident)
  const payer = getUsersOfChosenUnits({ unit: unit_no }).at(-1)
  return {
    ...form,
    unit_no,
    payer_name: payer?.name,
    payer_mobile: payer?.phone_no,
    reference_id: Date.now(),
    outstanding_date: formatDate(form.outstanding_date, 'DD-MM-YYYY'),
    due_date: formatDate(form.due_date, 'DD-MM-YYYY'),
    comment: 'Payment Request',
  }
}

/** Asks a unit to pay an amount by a date. The payment service sends the request. */
export class PaymentRequestController extends Controller {
  constructor(private readonly list: PaymentListController) {
    super()
  }

  async openPaymentRequest(): Promise<void> {
    const fields = initPaymentRequest(this.list.selectedResident)
    await openPrompt({ heading: LANG.REQUEST_PAYMENT, fields, okLabel: LANG.SEND, onSave: this.makePaymentRequest })
  }

  private async makePaymentRequest(form: RequestForm): Promise<unknown> {
    this.list.selectedResident = form.selectedResident?.toString()
    const isComplete = validateForm([
      [!form.selectedResident, LANG.REQUEST_NEEDS_UNIT, 'selectedResident'],
      [parseAmount(form.amount) <= 0, LANG.PLEASE_ENTER_AMOUNT_GREATER_THAN_0, 'amount'],
      [!form.outstanding_date, LANG.OUTSTANDING_AND_DUE_DATE, 'outstanding_date'],
      [!form.due_date, LANG.OUTSTANDING_AND_DUE_DATE, 'due_date'],
    ])
    const sendRequest = () =>
      DataService.postPMTRequest(DataService.societyPath('createkitpaycollection'), createPaymentRequestBody(form))
    return isComplete && this.sendWrite(`request ${form.selectedResident}`, sendRequest, PAYMENT_WRITE_OPTIONS)
  }
}

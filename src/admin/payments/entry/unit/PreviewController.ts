import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import type { PaymentEntry, Unit } from '../paymentEntry'

type Allocation = Record<string, { rec: Amount; bal: Amount; metered?: unknown }>

/** One amount, or one for each charge. */
type Interest = Amount | Record<string, unknown>

const createDateCheck = ({ transaction_date_time }: PaymentEntry): Check => [
  !transaction_date_time,
  LANG.PLEASE_SELECT_TRANSCTION_DATE,
  'transaction_date_time',
]

/** Previews the interest for a late payment, and the charges that a payment would settle. */
export class PreviewController extends Controller {
  delayedPmt?: { date: string; interest: Interest }
  private chargeAdjusted?: Allocation

  get allocation() {
    if (!this.chargeAdjusted) return undefined
    const rows = Object.entries(this.chargeAdjusted).map(([charge, line]) => ({ charge, ...line }))
    return {
      rows,
      total: sumAmounts(rows.map(({ rec }) => Math.max(0, parseAmount(rec)))),
      balance: sumAmounts(rows.map(({ bal }) => bal)),
    }
  }

  async getDelayedPaymentChargeWise(unit: Unit, entry: PaymentEntry): Promise<void> {
    if (!validateForm([createDateCheck(entry)])) return
    this.delayedPmt = undefined
    const body = { user_id: unit.id, date: entry.transaction_date_time!, bill_type: entry.bill_type }
    const request = DataService.postRequest<ApiReply<{ interest: Interest }>>('calculateInterest', body)
    const reply = await this.getAcceptedReply('interest', request)
    if (reply?.data) this.delayedPmt = { date: body.date, interest: reply.data.interest }
  }

  async calculateCharges(unit: Unit, entry: PaymentEntry): Promise<void> {
    if (!validateForm([createDateCheck(entry)])) return
    this.clearAllocation()
    const replacedChequePath = entry.cheque_bounce_id ? encodedPath`/${entry.cheque_bounce_id}` : ''
    const path =
      encodedPath`userMeterCharge/${unit.id}/${parseAmount(entry.amount)}/${entry.transaction_date_time!}` +
      replacedChequePath
    const request = DataService.getRequest<ApiReply<Allocation>>(path)
    const reply = await this.getAcceptedReply('allocation', request, {
      isAccepted: isSuccess,
      failureText: getRefusalReasons,
    })
    if (reply) this.chargeAdjusted = reply.data ?? {}
  }

  clearAllocation(): void {
    this.cancelReadsAndTimers('allocation')
    this.chargeAdjusted = undefined
  }

  clear(): void {
    this.cancelReadsAndTimers('interest')
    this.delayedPmt = undefined
    this.clearAllocation()
  }
}

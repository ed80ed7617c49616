// A payment from the main API, which uses other field names than the payment service.
import type { Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { createLookUp } from '@/common/society/LookUpList'

export interface MainApiPayment {
  id: number
  user_id?: number
  name?: string
  flat_no: string
  amount: Amount
  bill_id?: number | string | null
  transaction_date: string
  /** An id of `paymentModes`. */
  payment_mode?: number | string | null
  cheque_date?: string | null
  cheque_no?: string | null
  bank_name_id?: number | string | null
  remarks?: string | null
}

export const paymentModes = createLookUp<{ id: number; name: string }>('paymentMode', () =>
  DataService.getRequest('paymentModes'),
)

import type { Amount } from '@/common/format/money'
import { parseJsonFields } from '@/common/society/jsonFields'
import type { Flag } from '@/common/society/records'
import type { Bill } from './bill'

/** "DEBIT" is a debit note, "CREDIT" a credit note. In older records, they are called "CHARGE" and "DISCOUNT". */
type PaymentType = 'PAYMENT' | 'DEBIT' | 'CREDIT' | 'CHARGE' | 'DISCOUNT'

type Gst = Partial<Record<'cgst' | 'sgst' | 'igst' | 'R_CGST' | 'R_SGST' | 'R_IGST', Amount>>

export interface PaymentDetails extends Gst {
  /** The account that received a payment. For a debit or credit note, the account or charge to which it is booked. */
  debit_credit_data?: { type?: 'DR' | 'CR'; id: number; name: string; gl_code?: string; hsn_code?: string }
  /** The ids of the bills that the payment pays. `billdata` contains the bills themselves. */
  bill?: (number | null)[]
  billdata?: Partial<Bill>[]
  /**
   * The debit notes that the payment pays. A payment for several bill plans has an object with the plans' amounts
   * instead.
   */
  payments?: Record<string, unknown>[]
  payment_discount?: Amount
  /** The tax that the payer has deducted. It is included in the payment's `amount`. */
  TDS?: Amount
  fileUrls?: string[]
}

/** The payment service also stores credit notes and debit notes as payments. */
export interface Payment {
  id: number
  society_id?: number
  user_id?: number
  flat_no: string
  bill_type?: number | null
  type: PaymentType
  /** Some lists of payments contain the type in this field instead of in `type`. */
  type_of_payment?: string | null
  /** For example "CHEQUE", "CASH" or "UPI". For a debit or credit note, this is the type of the note. */
  mode: string
  amount: Amount
  tax?: Amount
  transaction_date_time: string
  /** These three are the date, the bank's id and the number of the cheque or transfer. */
  o_date?: string | null
  o_bank?: number | string | null
  o_number?: string | null
  remarks?: string | null
  /** "RETURNED" for a cheque that bounced. */
  status?: string
  /** The ledger account that received the payment. */
  account_to?: number | null
  bounce_date?: string | null
  reconciliation_date?: string | null
  bill_excluded?: Flag
  sequence_no?: number | string | null
  /** The address of the receipt's PDF. Missing until it was created. */
  url?: string | null
  /** For a debit or credit note, the id of the payment to which it belongs. */
  reference_id?: number | null
  updated_at?: string
  /** The amounts by the charge's id, if the payment was divided among charges. */
  charge_data?: Record<string, { amt: Amount; tax: Amount }> | null
  data?: PaymentDetails | null
}

export const PAYMENT_JSON_FIELDS = ['data', 'charge_data'] as const

export function parsePayment(sent: object): Payment {
  const payment = parseJsonFields<Payment>(sent, PAYMENT_JSON_FIELDS)
  // "0000-00-00" means that there is no date.
  return payment.o_date?.startsWith('0000') ? { ...payment, o_date: null } : payment
}

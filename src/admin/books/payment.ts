import type { Amount } from '@/common/format/money'
import { parseJsonFields } from '@/common/society/jsonFields'
import type { Flag } from '@/common/society/records'
import type { Bill } from './bill'

/** "DEBIT" and "CREDIT" are notes. Older entries call them "CHARGE" and "DISCOUNT". */
type PaymentType = 'PAYMENT' | 'DEBIT' | 'CREDIT' | 'CHARGE' | 'DISCOUNT'

type Gst = Partial<Record<'cgst' | 'sgst' | 'igst' | 'R_CGST' | 'R_SGST' | 'R_IGST', Amount>>

export interface PaymentDetails extends Gst {
  /** The account or charge of the entry; of a payment, where it was deposited. */
  debit_credit_data?: { type?: 'DR' | 'CR'; id: number; name: string; gl_code?: string; hsn_code?: string }
  /** The bills that it pays, by id and whole. */
  bill?: (number | null)[]
  billdata?: Partial<Bill>[]
  /** The debit entries that it is set against, or its split over several plans. */
  payments?: Record<string, unknown>[]
  payment_discount?: Amount
  /** Tax deducted by the payer. The payment's `amount` includes it. */
  TDS?: Amount
  fileUrls?: string[]
}

/** A payment or a note, as the payment service lists it. */
export interface Payment {
  id: number
  society_id?: number
  user_id?: number
  flat_no: string
  bill_type?: number | null
  type: PaymentType
  /** Some lists name the type so. */
  type_of_payment?: string | null
  /** "CHEQUE", "CASH", "UPI" ...; of a note, its type. */
  mode: string
  amount: Amount
  tax?: Amount
  transaction_date_time: string
  /** The date, the bank's id and the number of the cheque or transfer. */
  o_date?: string | null
  o_bank?: number | string | null
  o_number?: string | null
  remarks?: string | null
  /** "RETURNED" for a cheque that bounced. */
  status?: string
  /** The ledger account that it was paid into. */
  account_to?: number | null
  bounce_date?: string | null
  reconciliation_date?: string | null
  bill_excluded?: Flag
  sequence_no?: number | string | null
  /** Of the receipt's PDF, once it is made. */
  url?: string | null
  /** Of a note: the payment that it belongs to. */
  reference_id?: number | null
  updated_at?: string
  /** By charge id, where the amount was given to single charges. */
  charge_data?: Record<string, { amt: Amount; tax: Amount }> | null
  data?: PaymentDetails | null
}

export const PAYMENT_TEXTS = ['data', 'charge_data'] as const

export function parsePayment(sent: object): Payment {
  const payment = parseJsonFields<Payment>(sent, PAYMENT_TEXTS)
  return payment.o_date?.startsWith('0000') ? { ...payment, o_date: null } : payment
}

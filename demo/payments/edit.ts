import type { Payment } from '@/admin/books/payment'
import type { AnyRecord } from '../core/route'

/** The changes that a person makes in the payment form. It is also used for payments that wait for approval. */
export function createPaymentChanges(payment: Payment, body: AnyRecord): Partial<Payment> {
  const { mode, o_bank, o_number, o_date, remarks, transaction_date_time, reconciliation_date, bill_excluded } = body
  const { debit_credit_data, payment_discount, bill, billdata, payments } = body
  return {
    ...{ mode, o_bank, o_number, o_date, remarks, transaction_date_time, reconciliation_date, bill_excluded },
    bill_type: Number(body.bill_type) || null,
    data: { ...payment.data, debit_credit_data, payment_discount, bill, billdata, payments },
  }
}

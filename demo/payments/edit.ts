import type { Payment } from '@/admin/books/payment'
import type { AnyRecord } from '../core/route'

/** What an edit changes of a payment, parked or not. */
export function createPaymentChanges(payment: Payment, body: AnyRecord): Partial<Payment> {
  const { mode, o_bank, o_number, o_date, remarks, transaction_date_time, reconciliation_date, bill_excluded } = body
  const { debit_credit_data, payment_discount, bill, billdata, payments } = body
  return {
    ...{ mode, o_bank, o_number, o_date, remarks, transaction_date_time, reconciliation_date, bill_excluded },
    bill_type: Number(body.bill_type) || null,
    data: { ...payment.data, debit_credit_data, payment_discount, bill, billdata, payments },
  }
}

import { withQuery } from '@/common/http/address'
import type { PaymentBody } from '../paymentBody'

/** The portal requires every parameter, with the text "null" for a missing value. */
export function createPortalUrl(url: string, body: PaymentBody): string {
  const account = body.debit_credit_data
  const parameters = {
    transaction_date_time: body.transaction_date_time,
    amount: body.amount,
    remarks: body.remarks,
    mode: body.mode,
    cheque_no: body.o_number,
    cheque_date: body.o_date,
    bank_name: body.o_bank,
    bill_type: body.bill_type,
    debit_credit_data_id: account?.id,
    debit_credit_data_name: account?.name,
    debit_credit_data_type: account?.type,
    debit_credit_data_gl_code: account?.gl_code,
    debit_credit_data_hsn_code: account?.hsn_code,
    tp_uid: body.tp_uid,
    user_token: body.user_token,
  }
  return withQuery(url, Object.fromEntries(Object.entries(parameters).map(([name, value]) => [name, value ?? 'null'])))
}

// The older API for payments. It sends the same payments with other field names.
import type { Payment } from '@/admin/books/payment'
import type { MainApiPayment } from '@/admin/payments/changes/mainApiPayment'
import { sumAmounts } from '@/common/format/money'
import { getEntryDate, isReceived } from '../books/Books'
import { toAmountText } from '../books/calculateBill'
import { getBooks } from '../books/sampleBooks'
import { getUnits } from '../books/plans'
import { isDayBetween } from '../core/records'
import { acknowledge, acceptSheetImport, success, type Handler, type Routes, type Site } from '../core/route'
import { dayFromToday } from '../core/sampleHelpers'
import { bounceCheque, withPayment, withChangeablePayment } from './changes'

/** In the order of the ids that `main/paymentModes` returns. */
const PAYMENT_MODES = ['CHEQUE', 'CASH', 'DD', 'NEFT', 'UPI', 'IMPS', 'ONLINE']

const PAYMENT_STATUSES = ['Pending', 'Cleared', 'Returned'].map((name, n) => ({ id: 901 + n, name }))

const toMainApiPayment = (payment: Payment): MainApiPayment => ({
  ...{
    id: payment.id,
    user_id: payment.user_id,
    flat_no: payment.flat_no,
    amount: payment.amount,
    remarks: payment.remarks,
  },
  bill_id: payment.data?.bill?.[0]?.toString() ?? null,
  transaction_date: getEntryDate(payment),
  payment_mode: PAYMENT_MODES.indexOf(payment.mode) + 1 || null,
  cheque_date: payment.o_date,
  cheque_no: payment.o_number,
  bank_name_id: payment.o_bank,
})

const updatePayment = withChangeablePayment((payment, { body }, site) => {
  getBooks(site).updatePayment(payment, {
    ...{ amount: toAmountText(body.amount), transaction_date_time: body.transaction_date, remarks: body.remarks },
    ...{ o_date: body.cheque_date, o_number: body.cheque_no, o_bank: body.bank_name_id },
    mode: PAYMENT_MODES[body.payment_mode - 1] ?? payment.mode,
  })
  return success(undefined, 'The payment has been updated.')
})

const updateStatus = withChangeablePayment((payment, { body }, site) => {
  const status = PAYMENT_STATUSES.find(({ id }) => id === body.status)?.name.toUpperCase()
  if (status === 'RETURNED') bounceCheque(site, payment, dayFromToday(), body.remarks)
  else getBooks(site).updatePayment(payment, { status })
  return success(undefined, 'The status has been updated.')
})

function createPaymentSummary(site: Site, suffix: string, matches: (payment: Payment) => boolean) {
  const payments = getBooks(site).payments.filter((payment) => isReceived(payment) && matches(payment))
  const sumAsList = (rows: Payment[]) =>
    rows.length ? [{ amount: toAmountText(sumAmounts(rows.map(({ amount }) => amount))) }] : []
  return {
    [`paymentSummary${suffix}`]: sumAsList(payments),
    [`paymentDetail${suffix}`]: payments.map(toMainApiPayment),
    paymentByCash: sumAsList(payments.filter(({ mode }) => mode !== 'CHEQUE')),
    paymentByCheque: sumAsList(payments.filter(({ mode }) => mode === 'CHEQUE')),
  }
}

const getMonthSummary: Handler = ({ params: { month, tower = '' } }, site) =>
  createPaymentSummary(
    site,
    'ByMonth',
    (payment) => getEntryDate(payment).replace('-', '').startsWith(month!) && payment.flat_no.startsWith(tower),
  )

export const olderPaymentRoutes: Routes = {
  'GET main/constant': () => PAYMENT_STATUSES,
  'GET main/societyUsersDetails': (_, site) =>
    getUnits(site).map(({ id, flat_no }) => ({ id, flat_no, sap_code: id % 4 ? `LV${10_000 + id}` : null })),
  'GET main/paymentDetail/:id': withPayment(toMainApiPayment),
  'PUT main/updatePayment': updatePayment,
  'POST main/updatePaymentStatus': updateStatus,
  'POST main/updatePaymentRemark': updateStatus,
  'POST main/importPayments': acceptSheetImport(),
  'POST main/sendPaymentReceipt': acknowledge('The receipt has been sent.'),
  'POST main/sendPaymentReport': acknowledge('The report has been sent.'),
  'GET main/reportPaymentDetail/:from/:to': ({ params: { from, to } }, site) =>
    createPaymentSummary(site, '', (payment) => isDayBetween(getEntryDate(payment), from, to)),
  'GET main/reportPaymentDetailByMonth/:month': getMonthSummary,
  'GET main/reportPaymentDetailByMonth/:month/:tower': getMonthSummary,
}

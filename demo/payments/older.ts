// The same payments as the main API has them, under other names.
import type { Payment } from '@/admin/books/payment'
import type { OlderPayment } from '@/admin/payments/changes/olderPayment'
import { sumAmounts } from '@/common/format/money'
import { dateOf, isReceived } from '../books/Books'
import { asText } from '../books/draftBill'
import { booksOf } from '../books/history'
import { unitsOf } from '../books/plans'
import { isDayBetween } from '../core/records'
import { acknowledge, sheetImport, success, type Handler, type Routes, type Site } from '../core/route'
import { dayFromToday } from '../core/sample'
import { bounce, onPayment, onOpenPayment } from './changes'

/** In the order of the ids of `paymentModes`. */
const MODES = ['CHEQUE', 'CASH', 'DD', 'NEFT', 'UPI', 'IMPS', 'ONLINE']

const STATUSES = ['Pending', 'Cleared', 'Returned'].map((name, n) => ({ id: 901 + n, name }))

const olderRecord = (payment: Payment): OlderPayment => ({
  ...{
    id: payment.id,
    user_id: payment.user_id,
    flat_no: payment.flat_no,
    amount: payment.amount,
    remarks: payment.remarks,
  },
  bill_id: payment.data?.bill?.[0]?.toString() ?? null,
  transaction_date: dateOf(payment),
  payment_mode: MODES.indexOf(payment.mode) + 1 || null,
  cheque_date: payment.o_date,
  cheque_no: payment.o_number,
  bank_name_id: payment.o_bank,
})

const updatePayment = onOpenPayment((payment, { body }, site) => {
  booksOf(site).amendPayment(payment, {
    ...{ amount: asText(body.amount), transaction_date_time: body.transaction_date, remarks: body.remarks },
    ...{ o_date: body.cheque_date, o_number: body.cheque_no, o_bank: body.bank_name_id },
    mode: MODES[body.payment_mode - 1] ?? payment.mode,
  })
  return success(undefined, 'The payment has been updated.')
})

const updateStatus = onOpenPayment((payment, { body }, site) => {
  const status = STATUSES.find(({ id }) => id === body.status)?.name.toUpperCase()
  if (status === 'RETURNED') bounce(site, payment, dayFromToday(), body.remarks)
  else booksOf(site).amendPayment(payment, { status })
  return success(undefined, 'The status has been updated.')
})

function summary(site: Site, suffix: string, isWanted: (payment: Payment) => boolean) {
  const found = booksOf(site).payments.filter((payment) => isReceived(payment) && isWanted(payment))
  const sums = (rows: Payment[]) =>
    rows.length ? [{ amount: asText(sumAmounts(rows.map(({ amount }) => amount))) }] : []
  return {
    [`paymentSummary${suffix}`]: sums(found),
    [`paymentDetail${suffix}`]: found.map(olderRecord),
    paymentByCash: sums(found.filter(({ mode }) => mode !== 'CHEQUE')),
    paymentByCheque: sums(found.filter(({ mode }) => mode === 'CHEQUE')),
  }
}

const ofMonth: Handler = ({ params: { month, tower = '' } }, site) =>
  summary(
    site,
    'ByMonth',
    (payment) => dateOf(payment).replace('-', '').startsWith(month!) && payment.flat_no.startsWith(tower),
  )

export const olderPaymentRoutes: Routes = {
  'GET main/constant': () => STATUSES,
  'GET main/societyUsersDetails': (_, site) =>
    unitsOf(site).map(({ id, flat_no }) => ({ id, flat_no, sap_code: id % 4 ? `LV${10_000 + id}` : null })),
  'GET main/paymentDetail/:id': onPayment(olderRecord),
  'PUT main/updatePayment': updatePayment,
  'POST main/updatePaymentStatus': updateStatus,
  'POST main/updatePaymentRemark': updateStatus,
  'POST main/importPayments': sheetImport(),
  'POST main/sendPaymentReceipt': acknowledge('The receipt has been sent.'),
  'POST main/sendPaymentReport': acknowledge('The report has been sent.'),
  'GET main/reportPaymentDetail/:from/:to': ({ params: { from, to } }, site) =>
    summary(site, '', (payment) => isDayBetween(dateOf(payment), from, to)),
  'GET main/reportPaymentDetailByMonth/:month': ofMonth,
  'GET main/reportPaymentDetailByMonth/:month/:tower': ofMonth,
}

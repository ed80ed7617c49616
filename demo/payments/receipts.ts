import type { Payment } from '@/admin/books/payment'
import { formatDate } from '@/common/format/dates'
import { formatMoney } from '@/common/format/money'
import { pdfOf } from '../bills/pdf'
import { worthOf } from '../books/Books'
import { escapeHtml, htmlReply } from '../core/html'
import { publicHandler, success, type Routes } from '../core/route'
import { onPayment } from './changes'

const headingOf = ({ type, sequence_no }: Payment) => `${type === 'PAYMENT' ? 'Receipt' : 'Note'} ${sequence_no}`

const factsOf = (payment: Payment) =>
  Object.entries({
    Unit: payment.flat_no,
    Date: formatDate(payment.transaction_date_time),
    Mode: [payment.mode, payment.o_number].filter(Boolean).join(' '),
    Amount: formatMoney(worthOf(payment)),
    'Of which TDS': payment.data?.TDS && formatMoney(payment.data.TDS),
    Remarks: payment.remarks,
  }).filter(([, text]) => text)

const receiptPage = onPayment((payment) => {
  const rows = factsOf(payment).map(
    ([label, text]) => `<tr><th align="left">${label}</th><td>${escapeHtml(text)}</td></tr>`,
  )
  return htmlReply(`<h2>${headingOf(payment)}</h2><table cellpadding="4">${rows.join('')}</table>`)
})

const sent = (how: string) =>
  onPayment(({ flat_no }) => success(undefined, `The receipt has been sent to ${flat_no} by ${how}.`))

export const receiptRoutes: Routes = {
  'GET payment/v1/society/:society/paymentreceipt/html': receiptPage,
  'GET files/receipts/:society/:id.pdf': publicHandler(
    onPayment((payment) => pdfOf([headingOf(payment), '', ...factsOf(payment).map((fact) => fact.join(': '))])),
  ),
  'POST payment/v1/society/:society/sendpaymentsms': sent('SMS'),
  'POST payment/v1/society/:society/sendpaymentemail': sent('e-mail'),
}

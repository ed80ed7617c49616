import type { Payment } from '@/admin/books/payment'
import { formatDate } from '@/common/format/dates'
import { formatMoney } from '@/common/format/money'
import { createPdf } from '../bills/pdf'
import { getAmountWithTax } from '../books/Books'
import { escapeHtml, htmlReply } from '../core/html'
import { publicHandler, success, type Routes } from '../core/route'
import { withPayment } from './changes'

const getHeading = ({ type, sequence_no }: Payment) => `${type === 'PAYMENT' ? 'Receipt' : 'Note'} ${sequence_no}`

const getReceiptFacts = (payment: Payment) =>
  Object.entries({
    Unit: payment.flat_no,
    Date: formatDate(payment.transaction_date_time),
    Mode: [payment.mode, payment.o_number].filter(Boolean).join(' '),
    Amount: formatMoney(getAmountWithTax(payment)),
    'Of which TDS': payment.data?.TDS && formatMoney(payment.data.TDS),
    Remarks: payment.remarks,
  }).filter(([, text]) => text)

const showReceipt = withPayment((payment) => {
  const rows = getReceiptFacts(payment).map(
    ([label, text]) => `<tr><th align="left">${label}</th><td>${escapeHtml(text)}</td></tr>`,
  )
  return htmlReply(`<h2>${getHeading(payment)}</h2><table cellpadding="4">${rows.join('')}</table>`)
})

const createSendHandler = (channel: string) =>
  withPayment(({ flat_no }) => success(undefined, `The receipt has been sent to ${flat_no} by ${channel}.`))

export const receiptRoutes: Routes = {
  'GET payment/v1/society/:society/paymentreceipt/html': showReceipt,
  'GET files/receipts/:society/:id.pdf': publicHandler(
    withPayment((payment) =>
      createPdf([getHeading(payment), '', ...getReceiptFacts(payment).map((fact) => fact.join(': '))]),
    ),
  ),
  'POST payment/v1/society/:society/sendpaymentsms': createSendHandler('SMS'),
  'POST payment/v1/society/:society/sendpaymentemail': createSendHandler('e-mail'),
}

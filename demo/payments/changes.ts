// What happens to a payment once it is in the books.
import type { Payment } from '@/admin/books/payment'
import { parseAmount } from '@/common/format/money'
import { isReceived } from '../books/Books'
import { booksOf } from '../books/history'
import { listedPayment, PAYMENT_FILTERS } from '../books/routes'
import { applyFilters, createPeriodFilters, LIST_FORMATS } from '../core/collection'
import { findById } from '../core/records'
import { getParameters, withRecord, refusal, success, type Handler, type Routes, type Site } from '../core/route'
import { dayFromToday } from '../core/sample'
import { perSite } from '../core/share'
import { settingsOf } from '../settings/documents'
import { frozenBy, isFrozen, PAYMENTS_FROZEN } from '../settings/freezes'
import { editOf } from './edit'

/** By the bounced payment's id. */
const replacementsOf = perSite(() => new Map<number, number>())

/** For a call that names a payment's `id`. */
export const onPayment = withRecord('payment', (call, site) => findById(booksOf(site).payments, getParameters(call).id))

/**
 * For what changes a payment. A returned cheque stays as it is, since its reversal would no longer match it,
 * and a frozen month neither loses a payment nor gets one.
 */
export const onOpenPayment = (act: Parameters<typeof onPayment>[0]) =>
  onPayment((payment, call, site) => {
    if (payment.status === 'RETURNED') return refusal('This cheque has been returned.')
    const { transaction_date_time, transaction_date, bounce_date } = call.body
    const date = transaction_date_time ?? transaction_date ?? bounce_date ?? dayFromToday()
    const isClosed = frozenBy(site, payment) || isFrozen(site, 'PAYMENT', date)
    return isClosed ? PAYMENTS_FROZEN : act(payment, call, site)
  })

/** The settings may charge the unit for it, by the reason. */
export function bounce(site: Site, cheque: Payment, date: string, reason: string): void {
  const { user_id, flat_no, bill_type } = cheque
  const charge = settingsOf(site).payment.bounce_debit_settings?.[reason]
  booksOf(site).returnCheque(cheque, date, reason)
  if (!parseAmount(charge)) return
  const on = { bill_type, transaction_date_time: date, remarks: `Returned cheque: ${reason}` }
  booksOf(site).recordPayment({ id: user_id!, flat_no }, { ...on, type: 'DEBIT', amount: charge })
}

const bounces: Handler = (call, site) => {
  const { payments } = booksOf(site)
  const rows = payments
    .filter(({ status }) => status === 'RETURNED')
    .map((cheque, n) => ({
      ...cheque,
      ...{ id: n + 1, payment_id: cheque.id, replacement_id: replacementsOf(site).get(cheque.id) ?? null },
      remarks: payments.find(({ type, reference_id }) => type === 'DEBIT' && reference_id === cheque.id)?.remarks,
    }))
  const filters = { ...PAYMENT_FILTERS, ...createPeriodFilters<Payment>(({ bounce_date }) => bounce_date!) }
  return LIST_FORMATS.envelope(applyFilters<Payment>(rows, filters, call, site).reverse().map(listedPayment), call)
}

const laterPayments = onPayment((cheque, _, site) => {
  const later = booksOf(site).payments.filter(
    (one) => isReceived(one) && one.id > cheque.id && one.user_id === cheque.user_id,
  )
  return later.length ? later.map(listedPayment) : refusal('This unit has paid nothing since.')
})

export const paymentChangeRoutes: Routes = {
  'POST payment/v1/society/:society/editpayment': onOpenPayment((payment, { body }, site) => {
    booksOf(site).amendPayment(payment, editOf(payment, body))
    return success(undefined, 'The payment has been updated.')
  }),
  'DELETE payment/v1/society/:society/deletepayment': onOpenPayment((payment, { query, user }, site) => {
    booksOf(site).reverse(payment, { remarks: query.remarks, by: user.id })
    return success(undefined, 'The payment has been deleted.')
  }),
  'POST payment/v1/society/:society/bouncepayment': onOpenPayment((payment, { body }, site) => {
    bounce(site, payment, body.bounce_date, body.remarks)
    return success(undefined, 'The cheque has been bounced.')
  }),
  'GET payment/v1/society/:society/getbounces': bounces,
  'GET main/getAllPaymentAfterGivenPaymentId/:id': laterPayments,
  'GET main/addChequeBounceReplacementPayment/:id/:replacement': onPayment(({ id }, { params }, site) => {
    replacementsOf(site).set(id, Number(params.replacement))
    return success(undefined, 'The replacement has been noted.')
  }),
}

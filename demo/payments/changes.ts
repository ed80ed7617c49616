// Changes of payments that are already in the books.
import type { Payment } from '@/admin/books/payment'
import { parseAmount } from '@/common/format/money'
import { isReceived } from '../books/Books'
import { getBooks } from '../books/sampleBooks'
import { toPaymentRow, PAYMENT_FILTERS } from '../books/routes'
import { applyFilters, createPeriodFilters, LIST_FORMATS } from '../core/crudHandlers'
import { findById } from '../core/records'
import { getParameters, withRecord, refusal, success, type Handler, type Routes, type Site } from '../core/route'
import { dayFromToday } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { getSettings } from '../settings/serviceSettings'
import { getFrozenRefusal, isFrozen, PAYMENTS_FROZEN } from '../settings/freezes'
import { createPaymentChanges } from './edit'

/** The ids of the payments that replace a returned cheque. The keys are the ids of the returned cheques. */
const replacementIds = perSite(() => new Map<number, number>())

/** For requests that contain the `id` of a payment. */
export const withPayment = withRecord('payment', (call, site) =>
  findById(getBooks(site).payments, getParameters(call).id),
)

/**
 * For requests that change or delete a payment. A returned cheque can't be changed, because its reversal would no
 * longer match. A payment can't be removed from a frozen month or moved into one.
 */
export const withChangeablePayment = (handle: Parameters<typeof withPayment>[0]) =>
  withPayment((payment, call, site) => {
    if (payment.status === 'RETURNED') return refusal('This cheque has been returned.')
    const { transaction_date_time, transaction_date, bounce_date } = call.body
    const date = transaction_date_time ?? transaction_date ?? bounce_date ?? dayFromToday()
    const isMonthFrozen = getFrozenRefusal(site, payment) || isFrozen(site, 'PAYMENT', date)
    return isMonthFrozen ? PAYMENTS_FROZEN : handle(payment, call, site)
  })

/** Also charges the unit a fee, if the settings contain one for this reason. */
export function bounceCheque(site: Site, cheque: Payment, date: string, reason: string): void {
  const { user_id, flat_no, bill_type } = cheque
  const charge = getSettings(site).payment.bounce_debit_settings?.[reason]
  getBooks(site).returnCheque(cheque, date, reason)
  if (!parseAmount(charge)) return
  const noteFields = { bill_type, transaction_date_time: date, remarks: `Returned cheque: ${reason}` }
  getBooks(site).addPayment({ id: user_id!, flat_no }, { ...noteFields, type: 'DEBIT', amount: charge })
}

const listReturnedCheques: Handler = (call, site) => {
  const { payments } = getBooks(site)
  const rows = payments
    .filter(({ status }) => status === 'RETURNED')
    .map((cheque, n) => ({
      ...cheque,
      ...{ id: n + 1, payment_id: cheque.id, replacement_id: replacementIds(site).get(cheque.id) ?? null },
      remarks: payments.find(({ type, reference_id }) => type === 'DEBIT' && reference_id === cheque.id)?.remarks,
    }))
  const filters = { ...PAYMENT_FILTERS, ...createPeriodFilters<Payment>(({ bounce_date }) => bounce_date!) }
  return LIST_FORMATS.envelope(applyFilters<Payment>(rows, filters, call, site).reverse().map(toPaymentRow), call)
}

const listLaterPayments = withPayment((cheque, _, site) => {
  const laterPayments = getBooks(site).payments.filter(
    (payment) => isReceived(payment) && payment.id > cheque.id && payment.user_id === cheque.user_id,
  )
  return laterPayments.length ? laterPayments.map(toPaymentRow) : refusal('This unit has paid nothing since.')
})

export const paymentChangeRoutes: Routes = {
  'POST payment/v1/society/:society/editpayment': withChangeablePayment((payment, { body }, site) => {
    getBooks(site).updatePayment(payment, createPaymentChanges(payment, body))
    return success(undefined, 'The payment has been updated.')
  }),
  'DELETE payment/v1/society/:society/deletepayment': withChangeablePayment((payment, { query, user }, site) => {
    getBooks(site).removeRecord(payment, { remarks: query.remarks, cancelledBy: user.id })
    return success(undefined, 'The payment has been deleted.')
  }),
  'POST payment/v1/society/:society/bouncepayment': withChangeablePayment((payment, { body }, site) => {
    bounceCheque(site, payment, body.bounce_date, body.remarks)
    return success(undefined, 'The cheque has been bounced.')
  }),
  'GET payment/v1/society/:society/getbounces': listReturnedCheques,
  'GET main/getAllPaymentAfterGivenPaymentId/:id': listLaterPayments,
  'GET main/addChequeBounceReplacementPayment/:id/:replacement': withPayment(({ id }, { params }, site) => {
    replacementIds(site).set(id, Number(params.replacement))
    return success(undefined, 'The replacement has been noted.')
  }),
}

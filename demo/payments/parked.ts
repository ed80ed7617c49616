// Payments and notes that wait for approval. They are not in the books yet.
import type { Payment } from '@/admin/books/payment'
import type { NewPayment } from '../books/Books'
import { toAmountText } from '../books/calculateBill'
import { getBooks } from '../books/sampleBooks'
import { MAINTENANCE_PLAN, SAMPLE_UNITS, getUnits, type Unit } from '../books/plans'
import { toPaymentRow, PAYMENT_FILTERS } from '../books/routes'
import { applyFilters, LIST_FORMATS } from '../core/crudHandlers'
import { findById } from '../core/records'
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { dayFromToday, nthInCycle } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'
import { getFrozenRefusal } from '../settings/freezes'
import { createPaymentChanges } from './edit'

type ParkedPayment = Payment & NewPayment

export function parkPayment(
  parked: ParkedPayment[],
  { societyId: society_id }: Site,
  unit: Unit,
  entry: NewPayment,
): void {
  parked.push({
    ...{ type: 'PAYMENT', mode: 'CHEQUE', transaction_date_time: dayFromToday(), bill_type: MAINTENANCE_PLAN },
    ...entry,
    ...{ id: 90_001 + parked.length, society_id, user_id: unit.id, flat_no: unit.flat_no },
    amount: toAmountText(entry.amount),
    status: 'WAITING',
  })
}

export const getParkedPayments = lakeviewOnly((site) => {
  const createDayField = (days: number) => ({ transaction_date_time: `${dayFromToday(days)} 00:00:00` })
  const samples: NewPayment[] = [
    {
      amount: 6420.5,
      ...createDayField(-3),
      o_number: '310442',
      o_bank: 1,
      o_date: dayFromToday(-4),
      remarks: 'Dropped in the box',
    },
    { amount: 5875, ...createDayField(-2), o_number: '118207', o_bank: '2', o_date: dayFromToday(-2) },
    { amount: 7100.25, ...createDayField(-1), mode: 'NEFT', o_number: 'N5520981', o_date: '0000-00-00 00:00:00' },
    { amount: 500, ...createDayField(-1), type: 'DEBIT', mode: 'DEBIT', remarks: 'Parked in a visitor’s bay' },
    { amount: 250.75, ...createDayField(0), type: 'CREDIT', mode: 'CREDIT', remarks: 'Late fee waived' },
  ]
  const parked: ParkedPayment[] = []
  samples.forEach((sample, n) => parkPayment(parked, site, nthInCycle(getUnits(site), 40 + n * 17), sample))
  parkPayment(parked, site, SAMPLE_UNITS.twoPlans, {
    amount: 2500,
    o_number: '482913',
    o_date: dayFromToday(-1),
    o_bank: 1,
  })
  return parked
})

const createDecisionHandler =
  (outcome: string, changePayment: (row: ParkedPayment, body: AnyRecord, site: Site) => unknown): Handler =>
  ({ body }, site) => {
    const row = findById(getParkedPayments(site), body.id)
    if (row?.status !== 'WAITING') return refusal('This payment is not waiting for an approval.')
    changePayment(row, body, site)
    return success({ flat_no: row.flat_no, amount: row.amount }, `The payment has been ${outcome}.`)
  }

const approvePayment = createDecisionHandler('approved', (row, _, site) => {
  getBooks(site).addPayment({ id: row.user_id!, flat_no: row.flat_no }, { ...row, status: 'CLEARED' })
  row.status = 'APPROVED'
})

export const parkedRoutes: Routes = {
  'GET payment/v1/society/:society/getparkedpayments': (call, site) =>
    LIST_FORMATS.envelope(
      applyFilters(getParkedPayments(site), PAYMENT_FILTERS, call, site).reverse().map(toPaymentRow),
      call,
    ),
  'POST payment/v1/society/:society/approvepayment': (call, site) => {
    const row = findById(getParkedPayments(site), call.body.id)
    return (row && getFrozenRefusal(site, row)) || approvePayment(call, site)
  },
  'POST payment/v1/society/:society/declinepayment': createDecisionHandler(
    'declined',
    (row) => (row.status = 'DECLINED'),
  ),
  'POST payment/v1/society/:society/bounceparkedpayment': createDecisionHandler(
    'bounced',
    (row, { bounce_date, remarks }) => Object.assign(row, { status: 'BOUNCED', bounce_date, remarks }),
  ),
  /** The form for a waiting payment contains no bills, so the payment keeps the bills that it has. */
  'POST payment/v1/society/:society/editparkedpayment': createDecisionHandler('updated', (row, body) =>
    Object.assign(row, createPaymentChanges(row, { ...row.data, ...body }), { type: body.type ?? 'PAYMENT' }),
  ),
}

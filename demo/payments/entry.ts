// The payment service's side of entering payments and notes.
import type { NoteAccount } from '@/admin/payments/entry/notes/noteAccount'
import { receiptAddress } from '../bills/pdf'
import { ACCOUNT } from '../books/accounts'
import { isDebitNote } from '../books/Books'
import { booksOf } from '../books/history'
import { findUnit } from '../books/plans'
import { listedPayment, PAYMENT_FILTERS } from '../books/routes'
import { createCrudHandlers, applyFilters } from '../core/collection'
import { refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { perSite } from '../core/share'
import { addPayment, entriesOf, objectionsTo } from './record'

const noteAccountsOf = perSite((): NoteAccount[] => [
  { id: ACCOUNT.bank, type: 'DR', name: 'Current Account', gl_code: '1001' },
  { id: 2, type: 'DR', name: 'Penalties', gl_code: '4009', hsn_code: '999598' },
  { id: 3, type: 'DR', name: 'Clubhouse Bookings', gl_code: '4009', hsn_code: null },
  { id: 4, type: 'CR', name: 'Waivers', gl_code: '5009' },
  { id: 5, type: 'CR', name: 'Billing Corrections', gl_code: '5009' },
])

const noteAccounts = createCrudHandlers(noteAccountsOf, {
  name: 'account',
  filters: { type: 'type' },
  getRefusalReason: (row, others) =>
    others.some(({ name, type }) => name === row.name && type === row.type) && 'This account exists already.',
})

const noteReport: Handler = (call, site) => {
  const notes = applyFilters(booksOf(site).payments, PAYMENT_FILTERS, call, site).filter(
    (payment) => payment.type !== 'PAYMENT' && call.query[isDebitNote(payment) ? 'dr' : 'cr'],
  )
  return { ...success(notes.length ? notes.map(listedPayment) : undefined), metadata: { count: notes.length } }
}

const validate: Handler = ({ body: { payments } }, site) => {
  const data = objectionsTo(entriesOf(payments[0]), findUnit(site, payments[0].flat_no), site)
  return data.length ? { ...refusal('The payment is not valid.'), data: [{ data }] } : success()
}

const importPayments: Handler = ({ body }, site) => {
  const books = booksOf(site)
  const monthOf = ({ transaction_date_time }: AnyRecord) => transaction_date_time.slice(0, 7)
  const refused = (body.payments as AnyRecord[]).flatMap((row) => {
    const [unit, entries] = [findUnit(site, row.flat_no), entriesOf(row)]
    const isSame = (other: AnyRecord) =>
      other.flat_no === row.flat_no && other.remarks === row.remarks && monthOf(other) === monthOf(row)
    const isRepeat = row.validate_by_month && books.payments.some(isSame)
    const reason = isRepeat ? 'It has been debited in this month.' : objectionsTo(entries, unit, site)[0]
    if (!reason) books.recordPayment(unit!, entries[0]!)
    return reason ? [{ message: `${row.flat_no}: ${reason}` }] : []
  })
  const told = `${body.payments.length - refused.length} of ${body.payments.length} entries have been recorded.`
  return refused.length || !body.payments.length ? { ...refusal(told), metadata: refused } : success(undefined, told)
}

const generateReceipts: Handler = ({ body }, site) => {
  const found = booksOf(site).payments.filter(({ id }) => body.ids.map(Number).includes(id))
  for (const payment of found) payment.url = receiptAddress(site, payment)
  return success(undefined, 'The receipt is being made.')
}

const generateIrns: Handler = ({ body }, site) => {
  const found = booksOf(site).payments.filter(({ id }) => body.ids.includes(id))
  const s = Object.fromEntries(found.map(({ id, sequence_no }) => [id, { sequence: sequence_no }]))
  return success({ s, e: {} }, 'The e-invoice has been requested.')
}

export const paymentEntryRoutes: Routes = {
  'POST payment/v1/society/:society/addpayment': addPayment,
  'POST payment/v1/society/:society/addmultiplepayment': addPayment,
  'POST payment/v1/society/:society/validateaddpayment': validate,
  'POST payment/v1/society/:society/importpayments': importPayments,
  'GET payment/v1/society/:society/getpaymentsaccount': noteAccounts.list(),
  'POST payment/v1/society/:society/addpaymentsaccount': noteAccounts.add,
  'GET payment/v1/society/:society/debitcreditreport': noteReport,
  'POST payment/v1/society/:society/generatepaymentreceipts': generateReceipts,
  'POST payment/v1/society/:society/generateirns': generateIrns,
}

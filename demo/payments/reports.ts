import type { Payment } from '@/admin/books/payment'
import { isBill, type Books } from '../books/Books'
import { booksOf } from '../books/history'
import { listedBill, listedPayment, PAYMENT_FILTERS } from '../books/routes'
import { applyFilters } from '../core/collection'
import { success, type Handler, type Routes } from '../core/route'
import { dayFromToday, HOUR, timestamp } from '../core/sample'

const withBills: Handler = (call, site) => {
  const { bills, payments } = booksOf(site)
  const billsOf = ({ data }: Payment) => {
    const settled = bills.filter(({ id }) => data?.bill?.includes(id)).map((bill) => [bill.id, listedBill(bill)])
    return JSON.stringify(settled.length ? Object.fromEntries(settled) : [])
  }
  const found = applyFilters(payments, PAYMENT_FILTERS, call, site).filter(({ type }) => type === 'PAYMENT')
  return success(found.map((payment) => ({ ...listedPayment(payment), bills: billsOf(payment) })))
}

/** A sample of a deleted payment, so that their report does not open empty. */
function enteredTwice({ payments }: Books): Books['cancelled'][number] {
  const entry = { ...payments.at(-1)!, id: 0, sequence_no: 'R-0', transaction_date_time: dayFromToday() }
  return { entry, remarks: 'Entered twice', by: 1, at: timestamp(-HOUR) }
}

const deleted: Handler = (call, site) => {
  const rows = [enteredTwice(booksOf(site)), ...booksOf(site).cancelled].flatMap(({ entry, remarks, by, at }) => {
    const operated_by = JSON.stringify({ id: by, name: site.users.find(({ id }) => id === by)?.name })
    return isBill(entry) ? [] : [{ ...entry, remarks, operated_by, deleted_at: at }]
  })
  return success(applyFilters<Payment>(rows, PAYMENT_FILTERS, call, site).map(listedPayment))
}

export const paymentReportRoutes: Routes = {
  'GET payment/paymentsByDate/:from_date/:to_date': (call, site) =>
    success(applyFilters(booksOf(site).payments, PAYMENT_FILTERS, call, site).reverse().map(listedPayment)),
  'GET payment/v1/society/:society/getpaymentsandbillreport': withBills,
  'POST payment/v1/society/:society/getdeletedpayments': deleted,
}

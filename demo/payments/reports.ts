import type { Payment } from '@/admin/books/payment'
import { isBill, type Books } from '../books/Books'
import { getBooks } from '../books/sampleBooks'
import { toBillRow, toPaymentRow, PAYMENT_FILTERS } from '../books/routes'
import { applyFilters } from '../core/crudHandlers'
import { success, type Handler, type Routes } from '../core/route'
import { dayFromToday, HOUR, timestamp } from '../core/sampleHelpers'

const listPaymentsWithBills: Handler = (call, site) => {
  const { bills, payments } = getBooks(site)
  const stringifyBills = ({ data }: Payment) => {
    const paidBills = bills.filter(({ id }) => data?.bill?.includes(id)).map((bill) => [bill.id, toBillRow(bill)])
    return JSON.stringify(paidBills.length ? Object.fromEntries(paidBills) : [])
  }
  const matchingPayments = applyFilters(payments, PAYMENT_FILTERS, call, site).filter(({ type }) => type === 'PAYMENT')
  return success(matchingPayments.map((payment) => ({ ...toPaymentRow(payment), bills: stringifyBills(payment) })))
}

/** A sample of a deleted payment. Otherwise the report would be empty at first. */
function createDeletedSample({ payments }: Books): Books['cancelled'][number] {
  const entry = { ...payments.at(-1)!, id: 0, sequence_no: 'R-0', transaction_date_time: dayFromToday() }
  return { entry, remarks: 'Entered twice', cancelledBy: 1, cancelledAt: timestamp(-HOUR) }
}

const listDeletedPayments: Handler = (call, site) => {
  const rows = [createDeletedSample(getBooks(site)), ...getBooks(site).cancelled].flatMap(
    ({ entry, remarks, cancelledBy, cancelledAt }) => {
      const operated_by = JSON.stringify({
        id: cancelledBy,
        name: site.users.find(({ id }) => id === cancelledBy)?.name,
      })
      return isBill(entry) ? [] : [{ ...entry, remarks, operated_by, deleted_at: cancelledAt }]
    },
  )
  return success(applyFilters<Payment>(rows, PAYMENT_FILTERS, call, site).map(toPaymentRow))
}

export const paymentReportRoutes: Routes = {
  'GET payment/paymentsByDate/:from_date/:to_date': (call, site) =>
    success(applyFilters(getBooks(site).payments, PAYMENT_FILTERS, call, site).reverse().map(toPaymentRow)),
  'GET payment/v1/society/:society/getpaymentsandbillreport': listPaymentsWithBills,
  'POST payment/v1/society/:society/getdeletedpayments': listDeletedPayments,
}

// Payments that nobody enters by hand. They come from the payment gateway or from another company's portal.
import { formatMoney } from '@/common/format/money'
import { getBooks } from '../books/sampleBooks'
import { findUnit, MAINTENANCE_PLAN, getUnits } from '../books/plans'
import { applyFilters } from '../core/crudHandlers'
import { htmlReply, placeholderPage } from '../core/html'
import { findById } from '../core/records'
import { pagedReply, refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { HOUR, localTimestamp, nthInCycle, times } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'

function createTransaction(site: Site, n: number) {
  const time = localTimestamp(-(n * 19 + 2) * HOUR)
  const { flat_no } = nthInCycle(getUnits(site), n * 7 + 11)
  return {
    id: n + 1,
    flat_no,
    amount: `${1500 + n * 125}.00`,
    bill_type: MAINTENANCE_PLAN,
    created_at: time,
    updated_at: time,
  }
}

const getGatewayTransactions = lakeviewOnly((site): AnyRecord[] =>
  times(14, (n) => {
    const [row, status] = [
      createTransaction(site, n),
      nthInCycle(['PENDING', 'DEPOSITED', 'FAILED', 'DEPOSITED', 'REQUESTED'], n),
    ]
    const isAnswered = status === 'DEPOSITED' || status === 'FAILED'
    return {
      ...row,
      status,
      merchant: n % 6 === 5 ? null : { name: 'Lakeview Collections' },
      request_id: `RQ${70_410 + n}`,
      transaction_id: isAnswered ? `GW${88_120_300 + n}` : null,
      processed: Number(status === 'DEPOSITED'),
      remarks: `${row.flat_no} paying for amount Rs. ${parseInt(row.amount)}`,
      request_data: JSON.stringify({ amount: row.amount, currency: 'INR' }),
      response_data: isAnswered ? JSON.stringify({ result: status }) : null,
    }
  }),
)

const getPortalTransactions = lakeviewOnly((site): AnyRecord[] =>
  times(6, (n) => {
    const [row, processed] = [createTransaction(site, n + 20), nthInCycle([-1, 1, 1, 0], n)]
    return {
      ...row,
      processed,
      status: { '-1': 'FAILED', 1: 'RECORDED' }[processed] ?? 'RECEIVED',
      third_party: n === 3 ? null : { name: 'City Bill Portal' },
      transaction_id: `TP${5_530_010 + n}`,
      transaction_date: row.created_at,
      dump: JSON.stringify({ consumer: row.flat_no, paid: row.amount }),
    }
  }),
)

const hasUnitPrefix = ({ flat_no }: AnyRecord, start: string) => flat_no.startsWith(start)

const TRANSACTION_FILTERS = {
  status: 'status',
  processed: 'processed',
  unit_no: hasUnitPrefix,
  flat_like: hasUnitPrefix,
  transaction_id_like: ({ transaction_id }: AnyRecord, part: string) => Boolean(transaction_id?.includes(part)),
}

const createListHandler =
  (getRows: (site: Site) => AnyRecord[]): Handler =>
  (call, site) =>
    pagedReply(applyFilters(getRows(site), TRANSACTION_FILTERS, call, site), call)

function recordPayment(site: Site, { flat_no, amount, bill_type, transaction_id, remarks }: AnyRecord): void {
  const payment = { amount, bill_type, mode: 'ONLINE', o_number: transaction_id, remarks }
  getBooks(site).addPayment(findUnit(site, flat_no)!, payment)
}

const checkTransaction: Handler = ({ query }, site) => {
  const row = findById(getGatewayTransactions(site), query.id)
  if (row?.status === 'DEPOSITED') return success(undefined, 'The gateway confirms this payment.')
  return refusal('The gateway has received no money for this transaction.')
}

const retryTransaction: Handler = ({ query }, site) => {
  const row = findById(getPortalTransactions(site), query.id)
  if (!row || row.processed === 1) return refusal('This transaction has been recorded already.')
  recordPayment(site, Object.assign(row, { processed: 1, status: 'RECORDED', updated_at: localTimestamp() }))
  return success(undefined, 'The payment has been recorded.')
}

const createGatewayReply = (content: string) => htmlReply(placeholderPage('Demo gateway', content))

/** The form has no address of its own. So the browser sends it to the URL of the page, which contains the session. */
const showGatewayPage: Handler = ({ method, query }, site) => {
  const unit = findUnit(site, query.flat_no)
  if (!unit || !(Number(query.amount) > 0)) return createGatewayReply('<p>There is nothing to pay.</p>')
  const description = `Rs. ${formatMoney(query.amount)} for unit ${unit.flat_no}`
  if (method === 'GET')
    return createGatewayReply(`<form method="post"><p>${description}</p><button>Pay</button></form>`)
  recordPayment(site, query)
  return createGatewayReply(`<p>${description} have been received. You can close this window.</p>`)
}

const requestCollection: Handler = ({ body }) =>
  body.payer_mobile
    ? success(undefined, `The request has been sent to ${body.payer_name}.`)
    : refusal('This unit has no mobile number.')

export const onlinePaymentRoutes: Routes = {
  'GET payment/v1/society/:society/requestpayment': showGatewayPage,
  'POST payment/v1/society/:society/requestpayment': showGatewayPage,
  'POST payment/v1/society/:society/createkitpaycollection': requestCollection,
  'GET payment/v1/society/:society/onlinepaymentstatus': createListHandler(getGatewayTransactions),
  'POST payment/v1/society/:society/processmttransaction': checkTransaction,
  'GET payment/v1/society/:society/thirdpartypayments': createListHandler(getPortalTransactions),
  'POST payment/v1/society/:society/processtptransaction': retryTransaction,
}

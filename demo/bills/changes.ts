import type { Bill } from '@/admin/books/bill'
import type { Payment } from '@/admin/books/payment'
import { amount, sum } from '@/common/format/money'
import { asText } from '../books/draftBill'
import { booksOf } from '../books/history'
import { findUnit } from '../books/plans'
import { acknowledge, httpError, open, plainText, refusal, success } from '../core/route'
import type { Call, Handler, Routes, Site } from '../core/route'
import { day } from '../core/sample'
import { share } from '../core/share'
import { isFrozen } from '../settings/freezes'
import { billPdf, pdfAddress } from './pdf'
import { billsAsked } from './searches'

const withIds = (site: Site, ids: unknown) =>
  booksOf(site).bills.filter(({ id }) => [ids].flat().map(Number).includes(id))

const onBills =
  (find: (call: Call, site: Site) => Bill[], act: (bills: Bill[], call: Call, site: Site) => unknown): Handler =>
  (call, site) => {
    const bills = find(call, site)
    return bills.length ? act(bills, call, site) : refusal('There is no such bill.')
  }

const named = ({ body, params, query }: Call, site: Site) =>
  withIds(site, body.bill_ids ?? body.bill_id ?? params.id ?? query.ids)

/** By bill id: what it asked for before it was remade, and the note that books the difference. */
const remade = share(() => new Map<number, { before: Bill['amount']; note: Payment }>())

function revert(site: Site, bill: Bill): void {
  const change = remade(site).get(bill.id)
  if (!change) return
  booksOf(site).reverse(change.note)
  bill.amount = change.before
  remade(site).delete(bill.id)
}

const remake = onBills(billsAsked, ([bill], { params }, site) => {
  revert(site, bill!)
  const { id, user_id, flat_no, bill_type, amount: before } = bill!
  const more = sum([params.arrear, -amount(params.adjustment)])
  if (more) {
    const given = { type: more > 0 ? 'DEBIT' : 'CREDIT', amount: Math.abs(more), bill_type } as const
    remade(site).set(id, { before, note: booksOf(site).recordPayment({ id: user_id, flat_no }, given) })
    bill!.amount = asText(sum([before, more]))
  }
  return plainText(`The bill of ${flat_no} has been remade.`)
})

function redate(site: Site, bill: Bill, change: Pick<Bill, 'bill_date'> & Partial<Bill>): void {
  Object.assign(bill, change)
  booksOf(site).vouchers.find(({ source }) => source === bill)!.date_time = change.bill_date
}

const changeDates = onBills(billsAsked, (bills, { params }, site) => {
  for (const bill of bills) redate(site, bill, { bill_date: params.date!, bill_due_date: params.due })
  return plainText(`Bills with new dates: ${bills.length}.`)
})

function toRemove(call: Call, site: Site): Bill[] {
  const { flat_like, billing_month, bill_type } = call.query
  if (!flat_like) return named(call, site)
  return billsAsked({ ...call, query: { area: flat_like, month: billing_month, bill_type } }, site)
}

const remove = onBills(toRemove, (bills, { query, user }, site) => {
  if (bills.some(({ billing_month }) => isFrozen(site, 'BILL', String(billing_month))))
    return refusal('The bills of this month are frozen.')
  for (const bill of bills) {
    revert(site, bill)
    booksOf(site).reverse(bill, { remarks: query.remarks, by: user.id })
  }
  return success({ err: [] }, bills.length > 1 ? `${bills.length} bills deleted` : 'Bill deleted')
})

function makePdfs(bills: Bill[], _: unknown, site: Site) {
  for (const bill of bills) bill.url = pdfAddress(site, bill)
  return success(undefined, `PDFs made: ${bills.length}.`)
}

const ofMonth = (call: Call, site: Site) => billsAsked({ ...call, query: { month: call.body.billing_month } }, site)

const sent = (means: string) => ({
  [`GET main/send${means}ForInvoice/:month/:area`]: acknowledge('The bills are being sent.'),
  [`GET main/send${means}ForInvoice/:month/:area/:user`]: acknowledge('The bill has been sent.'),
})

export const billChangeRoutes: Routes = {
  'GET main/updateBills/:month/:unit': remake,
  'GET main/updateBills/:month/:unit/:arrear': remake,
  'GET main/updateBills/:month/:unit/:arrear/:adjustment': remake,
  'GET main/revertupdateBills/:month/:unit': onBills(billsAsked, (bills, _, site) => {
    for (const bill of bills) revert(site, bill)
    return plainText('The bill is as it was generated.')
  }),
  'GET main/updateBillAndBillDueDate/:month/:date/:due': changeDates,
  'GET main/updateBillAndBillDueDate/:month/:date/:due/:unit': changeDates,
  'POST main/provisionaltoactualbill': onBills(named, ([bill], _, site) => {
    redate(site, bill!, { bill_date: day(), bill_no: `LKV/${bill!.billing_month}/${bill!.id}` })
    return success(undefined, 'The bill is now an actual one.')
  }),
  'PUT main/updatebilluserdata': onBills(named, (bills, _, site) => {
    for (const bill of bills)
      bill.bill_data = { user: { ...bill.bill_data?.user, name: findUnit(site, bill.flat_no)?.name } }
    return success(undefined, 'The customer data has been updated.')
  }),
  'GET main/deleteBill/:id': remove,
  'DELETE main/deleteBills': remove,

  'POST main/generatePDF': onBills(named, makePdfs),
  'POST main/generatePDFByBillingMonth': onBills(ofMonth, makePdfs),
  'GET files/bills/:society/:id.pdf': open((call, site) => {
    const [bill] = named(call, site)
    return bill ? billPdf(site, bill) : httpError(404)
  }),

  ...sent('Sms'),
  ...sent('Email'),
  'GET main/sendBilltoUser/:month/:user': acknowledge('The bill has been sent.'),
}

import type { Bill } from '@/admin/books/bill'
import type { Payment } from '@/admin/books/payment'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { cyclesOfMonth } from '../books/cycles'
import { draftBill } from '../books/draftBill'
import { booksOf } from '../books/history'
import { findUnit } from '../books/plans'
import { acknowledge, httpError, publicHandler, textReply, refusal, success } from '../core/route'
import type { Call, Handler, Routes, Site } from '../core/route'
import { dayFromToday } from '../core/sample'
import { perSite } from '../core/share'
import { frozenBy } from '../settings/freezes'
import { billPdf, pdfAddress } from './pdf'
import { billsAsked } from './searches'

const withIds = (site: Site, ids: unknown) =>
  booksOf(site).bills.filter(({ id }) => [ids].flat().map(Number).includes(id))

type Act = (bills: Bill[], call: Call, site: Site) => unknown

const onBills =
  (find: (call: Call, site: Site) => Bill[], act: Act): Handler =>
  (call, site) => {
    const bills = find(call, site)
    return bills.length ? act(bills, call, site) : refusal('There is no such bill.')
  }

/** For what changes their amounts or dates. */
const onOpenBills = (find: typeof named, act: Act) =>
  onBills(
    find,
    (bills, call, site) => bills.map((bill) => frozenBy(site, bill)).find(Boolean) || act(bills, call, site),
  )

const named = ({ body, params, query }: Call, site: Site) =>
  withIds(site, body.bill_ids ?? body.bill_id ?? params.id ?? query.ids)

/** What remaking changes of a bill. Its number, its dates and its customer stay. */
const FIGURES = ['amount', 'tax', 'bal_amt', 'bal_tax', 'arears', 'cur_amt', 'cur_tax', 'bill', 'readings'] as const

const figuresOf = (bill: Pick<Bill, (typeof FIGURES)[number]>): Partial<Bill> =>
  Object.fromEntries(FIGURES.map((name) => [name, bill[name]]))

/** By bill id: its figures before it was remade, and the note that books what was added to its arrears. */
const remade = perSite(() => new Map<number, { before: Partial<Bill>; note?: Payment }>())

function revert(site: Site, bill: Bill): void {
  const change = remade(site).get(bill.id)
  if (!change) return
  if (change.note) booksOf(site).reverse(change.note)
  booksOf(site).amendBill(bill, change.before)
  remade(site).delete(bill.id)
}

/** As it would be made today, with the charges and the terms of now. */
const remake = onOpenBills(billsAsked, ([bill], { params }, site) => {
  const { id, user_id, flat_no, bill_type, billing_month } = bill!
  const unit = findUnit(site, user_id)
  const cycle = cyclesOfMonth(site, billing_month).find((one) => Number(one.bill_type) === bill_type)
  const draft = unit && cycle ? draftBill(site, unit, cycle) : 'The unit or the billing cycle is unknown.'
  if (typeof draft === 'string') return refusal(draft)

  revert(site, bill!)
  const books = booksOf(site)
  const more = sumAmounts([params.arrear, -parseAmount(params.adjustment)])
  const given = { type: more > 0 ? 'DEBIT' : 'CREDIT', amount: Math.abs(more), bill_type } as const
  remade(site).set(id, { before: figuresOf(bill!), note: more ? books.recordPayment(unit!, given) : undefined })
  books.amendBill(bill!, figuresOf(books.withArrears(draft, sumAmounts([bill!.arears, more]))))
  return textReply(`The bill of ${flat_no} has been remade.`)
})

const changeDates = onOpenBills(billsAsked, (bills, { params }, site) => {
  for (const bill of bills) booksOf(site).amendBill(bill, { bill_date: params.date!, bill_due_date: params.due })
  return textReply(`Bills with new dates: ${bills.length}.`)
})

function toRemove(call: Call, site: Site): Bill[] {
  const { flat_like, billing_month, bill_type } = call.query
  if (!flat_like) return named(call, site)
  return billsAsked({ ...call, query: { area: flat_like, month: billing_month, bill_type } }, site)
}

const remove = onOpenBills(toRemove, (bills, { query, user }, site) => {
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
  'GET main/revertupdateBills/:month/:unit': onOpenBills(billsAsked, (bills, _, site) => {
    for (const bill of bills) revert(site, bill)
    return textReply('The bill is as it was generated.')
  }),
  'GET main/updateBillAndBillDueDate/:month/:date/:due': changeDates,
  'GET main/updateBillAndBillDueDate/:month/:date/:due/:unit': changeDates,
  'POST main/provisionaltoactualbill': onOpenBills(named, ([bill], _, site) => {
    booksOf(site).amendBill(bill!, { bill_date: dayFromToday(), bill_no: booksOf(site).numberOf(bill!) })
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
  'GET files/bills/:society/:id.pdf': publicHandler((call, site) => {
    const [bill] = named(call, site)
    return bill ? billPdf(site, bill) : httpError(404)
  }),

  ...sent('Sms'),
  ...sent('Email'),
  'GET main/sendBilltoUser/:month/:user': acknowledge('The bill has been sent.'),
}

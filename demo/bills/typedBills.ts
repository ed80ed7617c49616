// Manual and mini bills: their lines are typed in, and they enter the books like any other bill.
import type { Bill, BillLine } from '@/admin/books/bill'
import { formatMoney, roundAmount, sumAmounts } from '@/common/format/money'
import { societyNameOf } from '../accounts/people'
import { cyclesOfMonth } from '../books/cycles'
import { draftOf, type Draft } from '../books/draftBill'
import { booksOf } from '../books/history'
import { findUnit, MANUAL, plansOf, type Unit } from '../books/plans'
import { listedBill, ofUnit } from '../books/routes'
import { escapeHtml } from '../core/html'
import { toBillingMonth } from '../core/records'
import { refusal, sheetImport, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { dayFromToday } from '../core/sample'
import { BILLS_FROZEN, frozenBy, isFrozen } from '../settings/freezes'
import { unitRecord } from '../units/register'

/** A mini bill's lines are no charges, so they get ids that none has. */
const FIRST_FREE_LINE = 9001

function lineOf(given: AnyRecord): BillLine {
  const [net, CGST, SGST, IGST] = [given.amount, given.cgst, given.sgst, given.igst].map((part) => roundAmount(part))
  const ttax = sumAmounts([CGST, SGST, IGST])
  return {
    cur: { amt: net, tamt: net, CGST, SGST, IGST, ttax, cur_total: sumAmounts([net, ttax]) },
    bal: { tamt: net },
  }
}

/** The bill, or what is wrong with it. */
function manualDraft(site: Site, body: AnyRecord): Draft | string[] {
  const unit = findUnit(site, body.user_id)
  const cycle = cyclesOfMonth(site, body.billing_cycle).find(({ bill_type }) => Number(bill_type) === body.bill_type)
  if (!unit || !cycle) return ['The unit or the billing cycle is unknown.']
  if (isFrozen(site, 'BILL', String(body.billing_cycle))) return [BILLS_FROZEN.message]
  if (body.bill_due_date < body.bill_date) return ['The due date lies before the bill date.']
  const draft = draftOf(unit, cycle, Object.fromEntries(body.charges.map((line: AnyRecord) => [line.id, lineOf(line)])))
  const { bill_date, bill_start_date, bill_end_date, bill_due_date } = body
  return {
    ...{ ...draft, bill_date, bill_start_date, bill_end_date, bill_due_date },
    bill_data: { user: { ...draft.bill_data?.user, ...body.bill_data?.user } },
    services_data: { addon: body.data },
  }
}

const onDraft =
  (answer: (draft: Draft, site: Site) => unknown): Handler =>
  ({ body }, site) => {
    const draft = manualDraft(site, body)
    return Array.isArray(draft) ? { status: 'error', data: draft } : answer(draft, site)
  }

const update: Handler = ({ body }, site) => {
  const bill = booksOf(site).bills.find(({ id }) => id === body.id)
  if (!bill) return refusal('There is no such bill.')
  if (bill.irn) return refusal('A bill that has an IRN cannot be changed.')
  Object.assign(bill, { bill_data: body.bill_data, services_data: JSON.parse(body.services_data) })
  return success(undefined, 'The bill has been updated.')
}

/** The demo site reads no sheet: each unit of the plan gets the same bill. */
const importBills: Handler = (call, site) => {
  const reply = sheetImport()(call, site) as AnyRecord
  const cycle = cyclesOfMonth(site, call.body.billing_month).find(({ bill_type }) => bill_type === MANUAL)
  if (reply.status !== 'success' || !cycle) return reply
  if (isFrozen(site, 'BILL', String(cycle.cycle))) return BILLS_FROZEN
  const units = site.users.filter((user) => user.flat_no && plansOf(site, user as Unit).some(({ id }) => id === MANUAL))
  const lines = { 18: lineOf({ amount: 600, cgst: 54, sgst: 54 }) }
  for (const unit of units) booksOf(site).raiseBill(draftOf(unit as Unit, cycle, lines))
  return success(undefined, `Bills imported: ${units.length}.`)
}

function miniDraft(site: Site, unit: Unit, { data, o_data }: AnyRecord): Draft {
  const byId = <T>(of: (line: AnyRecord) => T) =>
    Object.fromEntries((data as AnyRecord[]).map((line, n) => [FIRST_FREE_LINE + n, of(line)]))
  const dates = { start_date: dayFromToday(), end_date: dayFromToday(), bill_date: dayFromToday(), bill_due_date: dayFromToday(7) }
  const period = { id: 0, cycle: toBillingMonth(dayFromToday()), no_of_days: 1, active: 1, ...dates }
  const lines = byId((line) => lineOf({ amount: line.amount, ...line.tax_arr }))
  return {
    ...draftOf(unit, period, lines),
    // Nobody names its plan, and each sum is kept by plan.
    bill_type: plansOf(site, unit)[0]?.id ?? null,
    billing_cycle: undefined,
    generated_date: dayFromToday(),
    services_data: { addon: [{ ...o_data, chNameMAP: byId(({ name }) => name) }] },
  }
}

function miniDocument(site: Site, { flat_no, cur_amt, cur_tax }: Draft, { data, o_data }: AnyRecord): string {
  const row = (name: string, value: Bill['amount']) =>
    `<tr><td>${escapeHtml(name)}</td><td class="figure">${formatMoney(value)}</td></tr>`
  return `<header><div><h1>${societyNameOf(site)}</h1></div><h2>Mini bill</h2></header>
    <p><b>Unit ${flat_no}</b><br>${escapeHtml([o_data.unit_address_line1, o_data.unit_address_line2].filter(Boolean).join())}</p>
    <table><thead><tr><th>Description</th><th class="figure">Amount</th></tr></thead>
    <tbody>${data.map((line: AnyRecord) => row(line.name, line.amount)).join('')}${row('GST 18%', cur_tax)}</tbody>
    <tfoot>${row('Total', sumAmounts([cur_amt, cur_tax]))}</tfoot></table>`
}

const miniBill: Handler = ({ body }, site) => {
  const unit = findUnit(site, body.user_id)
  if (!unit) return refusal('There is no such unit.')
  if (!(body.amount > 0)) return refusal('A mini bill needs an amount.')
  const draft = miniDraft(site, unit, body)
  if (body.preview) return success(miniDocument(site, draft, body))
  return success(listedBill(booksOf(site).raiseBill(draft)), 'The mini bill has been generated.')
}

const deleteMiniBill: Handler = ({ query, user }, site) => {
  const bill = booksOf(site).bills.find(({ id, generated_date }) => generated_date && id === Number(query.id))
  const frozen = bill && frozenBy(site, bill)
  if (frozen) return frozen
  if (bill) booksOf(site).reverse(bill, { remarks: query.remarks, by: user.id })
  return bill ? success(undefined, 'Mini bill deleted') : refusal('There is no such mini bill')
}

export const typedBillRoutes: Routes = {
  'GET main/society/:society/getuserdata/:unit': ofUnit(({ id }, _, site) => [unitRecord(site, findUnit(site, id)!)]),
  'POST main/previewManualBill': onDraft((draft, site) =>
    success([listedBill({ id: 0, bill_no: '', ...booksOf(site).withArrears(draft) })]),
  ),
  'POST main/saveManualBill': onDraft((draft, site) =>
    success([booksOf(site).raiseBill(draft).id], 'The bill has been generated.'),
  ),
  'POST main/updateManualBill': update,
  'POST main/getExcelHeader': () => success(undefined, 'The sheet has the charge Extra Parking. Import it?'),
  'POST main/importManualBills': importBills,
  'POST main/generateminibill': miniBill,
  'GET main/deleteminibill': deleteMiniBill,
}

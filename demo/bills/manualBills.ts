// Manual and mini bills. A person enters their lines. The bills are then stored like all others.
import type { Bill, BillLine } from '@/admin/books/bill'
import { formatMoney, roundAmount, sumAmounts } from '@/common/format/money'
import { getSocietyName } from '../accounts/people'
import { getMonthCycles } from '../books/cycles'
import { createBillDraft, type BillDraft } from '../books/calculateBill'
import { getBooks } from '../books/sampleBooks'
import { findUnit, MANUAL_PLAN, getUnitPlans, type Unit } from '../books/plans'
import { toBillRow, withUnit } from '../books/routes'
import { escapeHtml } from '../core/html'
import { toBillingMonth } from '../core/records'
import {
  refusal,
  acceptSheetImport,
  success,
  type Handler,
  type AnyRecord,
  type Routes,
  type Site,
} from '../core/route'
import { dayFromToday } from '../core/sampleHelpers'
import { BILLS_FROZEN, getFrozenRefusal, isFrozen } from '../settings/freezes'
import { toUnitRecord } from '../units/register'

/** The lines of a mini bill belong to no charge, so they get ids that no charge has. */
const FIRST_MINI_BILL_LINE_ID = 9001

function createBillLineFromForm(formLine: AnyRecord): BillLine {
  const [net, CGST, SGST, IGST] = [formLine.amount, formLine.cgst, formLine.sgst, formLine.igst].map((part) =>
    roundAmount(part),
  )
  const ttax = sumAmounts([CGST, SGST, IGST])
  return {
    cur: { amt: net, tamt: net, CGST, SGST, IGST, ttax, cur_total: sumAmounts([net, ttax]) },
    bal: { tamt: net },
  }
}

/** Returns the bill, or a list of errors. */
function createManualDraft(site: Site, body: AnyRecord): BillDraft | string[] {
  const unit = findUnit(site, body.user_id)
  const cycle = getMonthCycles(site, body.billing_cycle).find(({ bill_type }) => Number(bill_type) === body.bill_type)
  if (!unit || !cycle) return ['The unit or the billing cycle is unknown.']
  if (isFrozen(site, 'BILL', String(body.billing_cycle))) return [BILLS_FROZEN.message]
  if (body.bill_due_date < body.bill_date) return ['The due date lies before the bill date.']
  const draft = createBillDraft(
    unit,
    cycle,
    Object.fromEntries(body.charges.map((line: AnyRecord) => [line.id, createBillLineFromForm(line)])),
  )
  const { bill_date, bill_start_date, bill_end_date, bill_due_date } = body
  return {
    ...{ ...draft, bill_date, bill_start_date, bill_end_date, bill_due_date },
    bill_data: { user: { ...draft.bill_data?.user, ...body.bill_data?.user } },
    services_data: { addon: body.data },
  }
}

const withManualDraft =
  (createReply: (draft: BillDraft, site: Site) => unknown): Handler =>
  ({ body }, site) => {
    const draft = createManualDraft(site, body)
    return Array.isArray(draft) ? { status: 'error', data: draft } : createReply(draft, site)
  }

const updateManualBill: Handler = ({ body }, site) => {
  const bill = getBooks(site).bills.find(({ id }) => id === body.id)
  if (!bill) return refusal('There is no such bill.')
  if (bill.irn) return refusal('A bill that has an IRN cannot be changed.')
  Object.assign(bill, { bill_data: body.bill_data, services_data: JSON.parse(body.services_data) })
  return success(undefined, 'The bill has been updated.')
}

/** The demo site can't read the spreadsheet. Instead, each unit on the manual plan gets the same bill. */
const importBills: Handler = (call, site) => {
  const reply = acceptSheetImport()(call, site) as AnyRecord
  const cycle = getMonthCycles(site, call.body.billing_month).find(({ bill_type }) => bill_type === MANUAL_PLAN)
  if (reply.status !== 'success' || !cycle) return reply
  if (isFrozen(site, 'BILL', String(cycle.cycle))) return BILLS_FROZEN
  const units = site.users.filter(
    (user) => user.flat_no && getUnitPlans(site, user as Unit).some(({ id }) => id === MANUAL_PLAN),
  )
  const lines = { 18: createBillLineFromForm({ amount: 600, cgst: 54, sgst: 54 }) }
  for (const unit of units) getBooks(site).addBill(createBillDraft(unit as Unit, cycle, lines))
  return success(undefined, `Bills imported: ${units.length}.`)
}

function createMiniDraft(site: Site, unit: Unit, { data, o_data }: AnyRecord): BillDraft {
  const mapLinesById = <T>(getValue: (line: AnyRecord) => T) =>
    Object.fromEntries((data as AnyRecord[]).map((line, n) => [FIRST_MINI_BILL_LINE_ID + n, getValue(line)]))
  const dates = {
    start_date: dayFromToday(),
    end_date: dayFromToday(),
    bill_date: dayFromToday(),
    bill_due_date: dayFromToday(7),
  }
  const cycle = { id: 0, cycle: toBillingMonth(dayFromToday()), no_of_days: 1, active: 1, ...dates }
  const lines = mapLinesById((line) => createBillLineFromForm({ amount: line.amount, ...line.tax_arr }))
  return {
    ...createBillDraft(unit, cycle, lines),
    // The person chooses no plan for a mini bill. It is booked on the unit's first plan, because the books keep all
    // amounts by plan.
    bill_type: getUnitPlans(site, unit)[0]?.id ?? null,
    billing_cycle: undefined,
    generated_date: dayFromToday(),
    services_data: { addon: [{ ...o_data, chNameMAP: mapLinesById(({ name }) => name) }] },
  }
}

function createMiniBillDocument(
  site: Site,
  { flat_no, cur_amt, cur_tax }: BillDraft,
  { data, o_data }: AnyRecord,
): string {
  const createRow = (name: string, value: Bill['amount']) =>
    `<tr><td>${escapeHtml(name)}</td><td class="figure">${formatMoney(value)}</td></tr>`
  return `<header><div><h1>${getSocietyName(site)}</h1></div><h2>Mini bill</h2></header>
    <p><b>Unit ${flat_no}</b><br>${escapeHtml([o_data.unit_address_line1, o_data.unit_address_line2].filter(Boolean).join())}</p>
    <table><thead><tr><th>Description</th><th class="figure">Amount</th></tr></thead>
    <tbody>${data.map((line: AnyRecord) => createRow(line.name, line.amount)).join('')}${createRow('GST 18%', cur_tax)}</tbody>
    <tfoot>${createRow('Total', sumAmounts([cur_amt, cur_tax]))}</tfoot></table>`
}

const generateMiniBill: Handler = ({ body }, site) => {
  const unit = findUnit(site, body.user_id)
  if (!unit) return refusal('There is no such unit.')
  if (!(body.amount > 0)) return refusal('A mini bill needs an amount.')
  const draft = createMiniDraft(site, unit, body)
  if (body.preview) return success(createMiniBillDocument(site, draft, body))
  return success(toBillRow(getBooks(site).addBill(draft)), 'The mini bill has been generated.')
}

const deleteMiniBill: Handler = ({ query, user }, site) => {
  const bill = getBooks(site).bills.find(({ id, generated_date }) => generated_date && id === Number(query.id))
  const frozenRefusal = bill && getFrozenRefusal(site, bill)
  if (frozenRefusal) return frozenRefusal
  if (bill) getBooks(site).removeRecord(bill, { remarks: query.remarks, cancelledBy: user.id })
  return bill ? success(undefined, 'Mini bill deleted') : refusal('There is no such mini bill')
}

export const manualBillRoutes: Routes = {
  'GET main/society/:society/getuserdata/:unit': withUnit(({ id }, _, site) => [
    toUnitRecord(site, findUnit(site, id)!),
  ]),
  'POST main/previewManualBill': withManualDraft((draft, site) =>
    success([toBillRow({ id: 0, bill_no: '', ...getBooks(site).addArrears(draft) })]),
  ),
  'POST main/saveManualBill': withManualDraft((draft, site) =>
    success([getBooks(site).addBill(draft).id], 'The bill has been generated.'),
  ),
  'POST main/updateManualBill': updateManualBill,
  'POST main/getExcelHeader': () => success(undefined, 'The sheet has the charge Extra Parking. Import it?'),
  'POST main/importManualBills': importBills,
  'POST main/generateminibill': generateMiniBill,
  'GET main/deleteminibill': deleteMiniBill,
}

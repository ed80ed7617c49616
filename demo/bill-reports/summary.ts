// The summary of a month's bills, its exported files, and the detailed report.
import { getBillLines, type Bill } from '@/admin/books/bill'
import type { Payment } from '@/admin/books/payment'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { getEntryDate, isDebitNote, countsAsPayment } from '../books/Books'
import { getCharges, toChargeRow } from '../books/charges'
import { getFloorArea, toAmountText, type BillDraft } from '../books/calculateBill'
import { getDuesChange, getUnitsWithDues } from '../books/figures'
import { getBooks } from '../books/sampleBooks'
import { findUnit } from '../books/plans'
import { stringifyFields } from '../core/crudHandlers'
import { findById } from '../core/records'
import {
  csvReply,
  pagedReply,
  refusal,
  success,
  type Handler,
  type AnyRecord,
  type Routes,
  type Site,
} from '../core/route'
import { findMeter } from '../meters/store'
import { getMonthBills } from './monthBills'

export const PAYMENT_KINDS = {
  Payment: countsAsPayment,
  Debit: (payment: Payment) => isDebitNote(payment) && !countsAsPayment(payment),
  Credit: ({ type }: Payment) => type === 'CREDIT' || type === 'DISCOUNT',
}

export const getDayBefore = (day: string) => new Date(Date.parse(day) - 1).toISOString().slice(0, 10)

/** Adds up the payments, debits and credits on the bill's plan within the period of the bill. */
function getPeriodTotals(site: Site, bill: BillDraft) {
  const books = getBooks(site)
  const entries = books.payments.filter(
    (entry) =>
      entry.user_id === bill.user_id &&
      entry.bill_type === bill.bill_type &&
      getEntryDate(entry) >= bill.bill_start_date &&
      getEntryDate(entry) <= bill.bill_end_date,
  )
  const sumDuesChanges = (kind: keyof typeof PAYMENT_KINDS) =>
    sumAmounts(entries.filter(PAYMENT_KINDS[kind]).map(getDuesChange))
  const [paid, debited, credited] = [-sumDuesChanges('Payment'), sumDuesChanges('Debit'), -sumDuesChanges('Credit')]
  const opening = books.getOutstanding({ id: bill.user_id }, bill.bill_type, getDayBefore(bill.bill_start_date))
  const gross = sumAmounts([bill.cur_amt, bill.cur_tax, debited])
  return { paid, debited, credited, opening, gross, closing: sumAmounts([opening, gross, -paid, -credited]) }
}

/** The fields that the summary adds to those of a bill or a preview. */
export function createSummaryFields(site: Site, bill: BillDraft) {
  const unit = { id: bill.user_id, flat_no: bill.flat_no }
  const { paid, debited, credited, opening, gross, closing } = getPeriodTotals(site, bill)
  return {
    name: bill.bill_data?.user?.name,
    sap_code: unit.id % 4 ? `LV${10_000 + unit.id}` : null,
    flat_catg: getFloorArea(unit) > 1100 ? '3 BHK' : '2 BHK',
    size_sf: String(getFloorArea(unit)),
    maint_start_date: unit.id % 9 ? '2021-04-01' : null,
    grid_meter_no: bill.readings ? (findMeter(site, unit.flat_no, 0)?.meter_no ?? null) : null,
    grid_demand_load: bill.readings ? '5' : null,
    opn_ttax: '0.00',
    opn_tamt: toAmountText(opening),
    grs_total: toAmountText(gross),
    pmt_tamt: toAmountText(-paid),
    ot_dbt_tamt: toAmountText(debited),
    ot_dbt_total: toAmountText(debited),
    ot_crt_tamt: toAmountText(credited),
    net_bal_tamt: toAmountText(closing),
  }
}

const listBillSummary: Handler = (call, site) => {
  const { month = '', like, unit } = call.params
  const bills = getMonthBills(site, { month, like: unit ?? like, plan: call.query.bill_type })
  if (!bills.length) return refusal('No record found.')
  const page = pagedReply([...bills.entries()], call)
  const data = page.data.map(([n, bill]) => ({ ...bill, ...createSummaryFields(site, bill), serial_no: n + 1 }))
  return { ...page, data: data.map((row) => stringifyFields(row, ['bill', 'readings'])) }
}

/** Creates a CSV file with one line for each bill and one column for each charge. */
export const exportBills = (site: Site, bills: readonly (BillDraft & Partial<Bill>)[]) =>
  csvReply(
    bills.map((bill) => ({
      Unit: bill.flat_no,
      Name: bill.bill_data?.user?.name,
      'Bill No': bill.bill_no,
      ...Object.fromEntries(getCharges(site).map(({ id, name }) => [name, toAmountText(bill.bill?.[id]?.cur.tamt)])),
      Tax: toAmountText(bill.cur_tax),
      Total: toAmountText(sumAmounts([bill.cur_amt, bill.cur_tax])),
    })),
  )

const findBillsToExport = (site: Site, query: AnyRecord) =>
  getMonthBills(site, { month: query.bill_month, like: query.flat_like, plan: query.bill_type })

/** The consumption on a bill. `basis` is "GRID" for grid power or "DG" for generator power. */
function getConsumption(site: Site, bill: Bill, basis: string): number {
  const hasBasis = (id: number) => getCharges(site).some((charge) => charge.id === id && charge.unit_column === basis)
  return sumAmounts(getBillLines(bill).map(({ chargeId, cur }) => (hasBasis(chargeId) ? cur.unit_consumed : 0)))
}

/** One row for each unit. It adds up the bills of all plans of the unit. */
const listReportDetail: Handler = ({ params }, site) => {
  const bills = getMonthBills(site, { month: params.month!, like: params.unit ?? params.like })
  const rows = [...new Set(bills.map(({ flat_no }) => flat_no))].map((flat_no) => {
    const unitBills = bills.filter((bill) => bill.flat_no === flat_no)
    const periodTotals = unitBills.map((bill) => getPeriodTotals(site, bill))
    const sumTotals = (totalName: keyof (typeof periodTotals)[number]) =>
      sumAmounts(periodTotals.map((totals) => totals[totalName]))
    const [gridUnit, dgUnit] = ['GRID', 'DG'].map((basis) =>
      sumAmounts(unitBills.map((bill) => getConsumption(site, bill, basis))),
    )
    const { name, phone_no } = findUnit(site, flat_no) ?? {}
    const total = sumAmounts([sumTotals('opening'), sumTotals('gross')])
    const summaryValues = [0, 0, sumTotals('opening'), 0, sumTotals('gross'), total, 0, 0, 0, 0, 0]
    const [payment, adjustment] = [sumTotals('paid'), sumTotals('credited')].map((value) =>
      value ? toAmountText(value) : null,
    )
    const detail = {
      flat_no,
      name,
      phone_no,
      summary: JSON.stringify(summaryValues),
      total: toAmountText(total),
      payment,
      adjustment,
    }
    return { detail, reading: { flat_no, gridUnit, dgUnit } }
  })
  const readingDetail = rows.map(({ reading }) => reading).filter(({ gridUnit }) => parseAmount(gridUnit))
  return { detail: rows.map(({ detail }) => detail), readingDetail }
}

export const billSummaryRoutes: Routes = {
  'GET main/billSummaryByBillingMonth/:month': listBillSummary,
  'GET main/billSummaryByBillingMonth/:month/:like/bill': listBillSummary,
  'GET main/billSummaryByBillingMonth/:month/:like/NULL/:unit': listBillSummary,
  'GET main/getallchargesbybilltype': ({ query }, site) => {
    const codes = findById(site.society.billTypes, query.bill_type)?.charges
    return success(
      getCharges(site)
        .filter(({ code }) => codes?.includes(code))
        .map((charge) => toChargeRow(site, charge)),
    )
  },

  'GET main/getBillsByBillingMonthv2': ({ query }, site) => exportBills(site, findBillsToExport(site, query)),
  'GET main/chargewiseduebybillingmonth': ({ query }, site) =>
    exportBills(
      site,
      findBillsToExport(site, query).filter((bill) => getPeriodTotals(site, bill).closing > 0),
    ),
  'GET main/exportoutstanding': (_, site) =>
    csvReply(
      getUnitsWithDues(site).map(({ unit, due }) => ({
        Unit: unit.flat_no,
        Name: unit.name,
        Outstanding: toAmountText(due),
      })),
    ),

  'GET main/reportDetail/:month': listReportDetail,
  'GET main/reportDetail/:month/:like': listReportDetail,
  'GET main/reportDetail/:month/:like/:unit': listReportDetail,
  'POST main/sendBillReport': ({ body }) =>
    body.file ? success(undefined, 'The report has been sent.') : refusal('The file is missing.'),
}

import type { HouseRow } from '@/admin/accounting/statements/HouseStatementController'
import type { StatementsByUnit } from '@/admin/accounting/statements/unitStatementRows'
import { getBillLines, type Bill } from '@/admin/books/bill'
import type { Payment } from '@/admin/books/payment'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { getEntryDate, isBill, isDebitNote, countsAsPayment, type BillOrPayment } from '../books/Books'
import { getCharges } from '../books/charges'
import { getDuesChange, getUnitEntries, getStatement } from '../books/figures'
import { getBooks } from '../books/sampleBooks'
import { findUnit, getUnits, type Unit } from '../books/plans'
import { withUnit } from '../books/routes'
import { toBillingMonth } from '../core/records'
import { acknowledge, csvReply, success, type Handler, type Routes, type Site } from '../core/route'

const getBillingMonth = (entry: BillOrPayment) =>
  Number(isBill(entry) ? entry.billing_month : toBillingMonth(getEntryDate(entry)))

function toBillReportRow(site: Site, bill: Bill) {
  const current = sumAmounts([bill.cur_amt, bill.cur_tax])
  const net = sumAmounts([current, bill.arears])
  // Payments from before the bill are left out, because the bill's arrears already include them.
  const monthPayments = getBooks(site).payments.filter(
    (payment) =>
      payment.id > bill.id &&
      countsAsPayment(payment) &&
      payment.user_id === bill.user_id &&
      payment.bill_type === bill.bill_type &&
      getBillingMonth(payment) === getBillingMonth(bill),
  )
  const pmt = -sumAmounts(monthPayments.map(getDuesChange))
  const lines = getBillLines(bill).map(({ chargeId, cur }) => {
    const name = getCharges(site).find(({ id }) => id === chargeId)?.name ?? 'Other'
    return [name, '', '', '', '', cur.unit_consumed ?? 0, sumAmounts([cur.tamt, cur.ttax])]
  })
  const sections = {
    Summary: [['', '', bill.arears, 0, current, net, '', '', '', '', 0]],
    [bill.readings ? 'Electricity' : 'Maintenance']: lines,
  }
  return { flat_no: bill.flat_no, bill: JSON.stringify(sections), pmt, balance: sumAmounts([net, -pmt]) }
}

const listBillReport: Handler = ({ params: { month, tower = '' } }, site) =>
  getBooks(site)
    .bills.filter(({ billing_month, flat_no }) => String(billing_month) === month && flat_no.startsWith(tower))
    .map((bill) => toBillReportRow(site, bill))

/** If no plan is requested, each month's entry contains the bills of all plans. */
function getMonthlyStatement(site: Site, unit: Unit, plan: number, from = '0', to = '9'): StatementsByUnit[string] {
  const entries = getUnitEntries(site, unit, plan)
  const sumDuesChanges = (someEntries: BillOrPayment[]) => sumAmounts(someEntries.map(getDuesChange))
  const months = [...new Set(entries.filter(isBill).map(getBillingMonth))]
  return Object.fromEntries(
    months.flatMap((month) => {
      if (String(month) < from || String(month) > to) return []
      const monthEntries = entries.filter((entry) => getBillingMonth(entry) === month)
      const opening = sumDuesChanges(entries.filter((entry) => getBillingMonth(entry) < month))
      const sumPaymentChanges = (isIncluded: (payment: Payment) => boolean) =>
        sumDuesChanges(monthEntries.filter((entry) => !isBill(entry) && isIncluded(entry)))
      const paymentTotals = {
        pmt_tamt: -sumPaymentChanges(countsAsPayment),
        ot_dbt_total: sumPaymentChanges((one) => isDebitNote(one) && !countsAsPayment(one)),
        ot_crt_tamt: -sumPaymentChanges((one) => !countsAsPayment(one) && !isDebitNote(one)),
      }
      const charges = monthEntries
        .filter(isBill)
        .flatMap(getBillLines)
        .map(({ chargeId, cur }) => [chargeId, { cur_total: sumAmounts([cur.tamt, cur.ttax]) }])
      const closing = sumAmounts([opening, sumDuesChanges(monthEntries)])
      return [[month, { bill: { ...paymentTotals, opening, closing }, charges: Object.fromEntries(charges) }]]
    }),
  )
}

const exportGstReport: Handler = ({ query: { month, year } }, site) =>
  csvReply(
    getBooks(site)
      .bills.filter(({ billing_month }) => Number(billing_month) === year * 100 + Number(month))
      .map((bill) => ({
        Invoice: bill.bill_no,
        Date: bill.bill_date,
        Unit: bill.flat_no,
        Taxable: bill.cur_amt,
        GST: bill.cur_tax,
      })),
  )

export const accountReportRoutes: Routes = {
  'GET main/getBillReport/:month': listBillReport,
  'GET main/getBillReport/:month/:tower': listBillReport,
  'GET main/gstreport': exportGstReport,
  'GET main/gstr1report': exportGstReport,
  'GET main/soareport/:like': ({ params, query }, site) => {
    const units = getUnits(site).filter(({ flat_no }) => flat_no.startsWith(params.like!))
    return success(
      Object.fromEntries(
        units.map((unit) => [
          unit.flat_no,
          getMonthlyStatement(site, unit, Number(query.bill_type), query.from_cycle, query.to_cycle),
        ]),
      ),
    )
  },
  'GET main/houseStatement/:unit': withUnit((unit, _, site) =>
    getStatement(site, unit).map(({ date, statement_no, type_of_payment, current, balance }): HouseRow => {
      const side = ['CHARGE', 'DEBIT'].includes(type_of_payment ?? '') ? 'debit' : 'credit'
      return { user_id: unit.id, date, description: String(statement_no), [side]: parseAmount(current), balance }
    }),
  ),
  'POST main/sendHouseStatement': acknowledge('The statement has been sent.'),
  'POST main/uploadBillPDF/:month/:unit': ({ params }, site) =>
    getBooks(site).bills.some(({ user_id }) => user_id === findUnit(site, params.unit)?.id)
      ? { status: 'error', data: ['ERBL08'] }
      : success(undefined, 'The bill has been uploaded.'),
}

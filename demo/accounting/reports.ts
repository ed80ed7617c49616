import type { HouseRow } from '@/admin/accounting/statements/HouseStatementController'
import type { Soa } from '@/admin/accounting/statements/soaRows'
import { linesOf, type Bill } from '@/admin/books/bill'
import { amount, sum } from '@/common/format/money'
import { dateOf, isDebitNote, totalOf } from '../books/Books'
import { chargesOf } from '../books/charges'
import { statementOf } from '../books/figures'
import { booksOf } from '../books/history'
import { findUnit, unitsOf, type Unit } from '../books/plans'
import { ofUnit } from '../books/routes'
import { billingMonthOf } from '../core/records'
import { acknowledge, csvFile, success, type Handler, type Routes, type Site } from '../core/route'

/** What a unit paid, was credited and was debited in a month. */
function movements(site: Site, userId: number, month: unknown, plan?: number | null) {
  const all = booksOf(site).payments.filter(
    (payment) =>
      payment.user_id === userId &&
      billingMonthOf(dateOf(payment)) === String(month) &&
      (!plan || payment.bill_type === plan),
  )
  const [pmt_tamt, ot_dbt_total] = [
    totalOf(all.filter(({ type }) => type === 'PAYMENT')),
    totalOf(all.filter(isDebitNote)),
  ]
  return { pmt_tamt, ot_dbt_total, ot_crt_tamt: sum([totalOf(all), -pmt_tamt, -ot_dbt_total]) }
}

function reportedBill(site: Site, bill: Bill) {
  const current = sum([bill.cur_amt, bill.cur_tax])
  const net = sum([current, bill.arears])
  const { pmt_tamt: pmt } = movements(site, bill.user_id, bill.billing_month, bill.bill_type)
  const lines = linesOf(bill).map(({ chargeId, cur }) => {
    const name = chargesOf(site).find(({ id }) => id === chargeId)?.name ?? 'Other'
    return [name, '', '', '', '', cur.unit_consumed ?? 0, sum([cur.tamt, cur.ttax])]
  })
  const sections = {
    Summary: [['', '', bill.arears, 0, current, net, '', '', '', '', 0]],
    [bill.readings ? 'Electricity' : 'Maintenance']: lines,
  }
  return { flat_no: bill.flat_no, bill: JSON.stringify(sections), pmt, balance: sum([net, -pmt]) }
}

const billReport: Handler = ({ params: { month, tower = '' } }, site) =>
  booksOf(site)
    .bills.filter(({ billing_month, flat_no }) => String(billing_month) === month && flat_no.startsWith(tower))
    .map((bill) => reportedBill(site, bill))

function cyclesOf(site: Site, unit: Unit, plan: number, from = '0', to = '9'): Soa[string] {
  const bills = booksOf(site).bills.filter(
    ({ user_id, bill_type, billing_month }) =>
      user_id === unit.id &&
      (!plan || bill_type === plan) &&
      String(billing_month) >= from &&
      String(billing_month) <= to,
  )
  // Without a plan, a month's bills of all plans make up one entry.
  const months = [...new Set(bills.map(({ billing_month }) => billing_month))]
  return Object.fromEntries(
    months.map((month) => {
      const billed = bills.filter(({ billing_month }) => billing_month === month)
      const moved = movements(site, unit.id, month, plan)
      const opening = sum(billed.map(({ arears }) => arears))
      const current = sum(billed.flatMap(({ cur_amt, cur_tax }) => [cur_amt, cur_tax]))
      const closing = sum([opening, current, moved.ot_dbt_total, -moved.pmt_tamt, -moved.ot_crt_tamt])
      const charges = billed
        .flatMap(linesOf)
        .map(({ chargeId, cur }) => [chargeId, { cur_total: sum([cur.tamt, cur.ttax]) }])
      return [month, { bill: { ...moved, opening, closing }, charges: Object.fromEntries(charges) }]
    }),
  )
}

const gstReport: Handler = ({ query: { month, year } }, site) =>
  csvFile(
    booksOf(site)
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
  'GET main/getBillReport/:month': billReport,
  'GET main/getBillReport/:month/:tower': billReport,
  'GET main/gstreport': gstReport,
  'GET main/gstr1report': gstReport,
  'GET main/soareport/:like': ({ params, query }, site) => {
    const units = unitsOf(site).filter(({ flat_no }) => flat_no.startsWith(params.like!))
    return success(
      Object.fromEntries(
        units.map((unit) => [
          unit.flat_no,
          cyclesOf(site, unit, Number(query.bill_type), query.from_cycle, query.to_cycle),
        ]),
      ),
    )
  },
  'GET main/houseStatement/:unit': ofUnit((unit, _, site) =>
    statementOf(site, unit).map(({ date, statement_no, type_of_payment, current, balance }): HouseRow => {
      const side = ['CHARGE', 'DEBIT'].includes(type_of_payment ?? '') ? 'debit' : 'credit'
      return { user_id: unit.id, date, description: String(statement_no), [side]: amount(current), balance }
    }),
  ),
  'POST main/sendHouseStatement': acknowledge('The statement has been sent.'),
  'POST main/uploadBillPDF/:month/:unit': ({ params }, site) =>
    booksOf(site).bills.some(({ user_id }) => user_id === findUnit(site, params.unit)?.id)
      ? { status: 'error', data: ['ERBL08'] }
      : success(undefined, 'The bill has been uploaded.'),
}

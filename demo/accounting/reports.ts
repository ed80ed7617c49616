import type { HouseRow } from '@/admin/accounting/statements/HouseStatementController'
import type { SoaByUnit } from '@/admin/accounting/statements/soaRows'
import { getBillLines, type Bill } from '@/admin/books/bill'
import type { Payment } from '@/admin/books/payment'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { dateOf, isBill, isDebitNote, isOfPayments, type Entry } from '../books/Books'
import { chargesOf } from '../books/charges'
import { changeBy, entriesOf, statementOf } from '../books/figures'
import { booksOf } from '../books/history'
import { findUnit, unitsOf, type Unit } from '../books/plans'
import { ofUnit } from '../books/routes'
import { toBillingMonth } from '../core/records'
import { acknowledge, csvReply, success, type Handler, type Routes, type Site } from '../core/route'

const monthOf = (entry: Entry) => Number(isBill(entry) ? entry.billing_month : toBillingMonth(dateOf(entry)))

function reportedBill(site: Site, bill: Bill) {
  const current = sumAmounts([bill.cur_amt, bill.cur_tax])
  const net = sumAmounts([current, bill.arears])
  // What was paid before the bill was made has lessened its arrears.
  const paid = booksOf(site).payments.filter(
    (one) =>
      one.id > bill.id &&
      isOfPayments(one) &&
      one.user_id === bill.user_id &&
      one.bill_type === bill.bill_type &&
      monthOf(one) === monthOf(bill),
  )
  const pmt = -sumAmounts(paid.map(changeBy))
  const lines = getBillLines(bill).map(({ chargeId, cur }) => {
    const name = chargesOf(site).find(({ id }) => id === chargeId)?.name ?? 'Other'
    return [name, '', '', '', '', cur.unit_consumed ?? 0, sumAmounts([cur.tamt, cur.ttax])]
  })
  const sections = {
    Summary: [['', '', bill.arears, 0, current, net, '', '', '', '', 0]],
    [bill.readings ? 'Electricity' : 'Maintenance']: lines,
  }
  return { flat_no: bill.flat_no, bill: JSON.stringify(sections), pmt, balance: sumAmounts([net, -pmt]) }
}

const billReport: Handler = ({ params: { month, tower = '' } }, site) =>
  booksOf(site)
    .bills.filter(({ billing_month, flat_no }) => String(billing_month) === month && flat_no.startsWith(tower))
    .map((bill) => reportedBill(site, bill))

/** Without a plan, a month's bills of all plans make up one entry. */
function cyclesOf(site: Site, unit: Unit, plan: number, from = '0', to = '9'): SoaByUnit[string] {
  const entries = entriesOf(site, unit, plan)
  const changeIn = (some: Entry[]) => sumAmounts(some.map(changeBy))
  const months = [...new Set(entries.filter(isBill).map(monthOf))]
  return Object.fromEntries(
    months.flatMap((month) => {
      if (String(month) < from || String(month) > to) return []
      const own = entries.filter((entry) => monthOf(entry) === month)
      const opening = changeIn(entries.filter((entry) => monthOf(entry) < month))
      const changeBySome = (isOne: (payment: Payment) => boolean) =>
        changeIn(own.filter((entry) => !isBill(entry) && isOne(entry)))
      const moved = {
        pmt_tamt: -changeBySome(isOfPayments),
        ot_dbt_total: changeBySome((one) => isDebitNote(one) && !isOfPayments(one)),
        ot_crt_tamt: -changeBySome((one) => !isOfPayments(one) && !isDebitNote(one)),
      }
      const charges = own
        .filter(isBill)
        .flatMap(getBillLines)
        .map(({ chargeId, cur }) => [chargeId, { cur_total: sumAmounts([cur.tamt, cur.ttax]) }])
      const closing = sumAmounts([opening, changeIn(own)])
      return [[month, { bill: { ...moved, opening, closing }, charges: Object.fromEntries(charges) }]]
    }),
  )
}

const gstReport: Handler = ({ query: { month, year } }, site) =>
  csvReply(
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
      return { user_id: unit.id, date, description: String(statement_no), [side]: parseAmount(current), balance }
    }),
  ),
  'POST main/sendHouseStatement': acknowledge('The statement has been sent.'),
  'POST main/uploadBillPDF/:month/:unit': ({ params }, site) =>
    booksOf(site).bills.some(({ user_id }) => user_id === findUnit(site, params.unit)?.id)
      ? { status: 'error', data: ['ERBL08'] }
      : success(undefined, 'The bill has been uploaded.'),
}

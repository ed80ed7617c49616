// The money of the operations panel, worked out from the books.
import { getBillTotal, type Bill } from '@/admin/books/bill'
import { sumAmounts } from '@/common/format/money'
import { dateOf, isReceived, worthOf } from '../books/Books'
import { asText } from '../books/draftBill'
import { booksOf } from '../books/history'
import { unitsOf } from '../books/plans'
import { ofUnit } from '../books/routes'
import { pagedReply, refusal, success, type Handler, type Routes, type Site } from '../core/route'

const lastMonth = (site: Site) => Math.max(0, ...booksOf(site).bills.map((bill) => Number(bill.billing_month)))

const firstDay = (bills: Bill[]) => bills.map(dateOf).sort()[0] ?? '9999'

/** A month's bills, and what was paid from their day until the next month's. `part` is how the units' numbers begin. */
function monthOf(site: Site, month: number, part = '') {
  const { bills, payments } = booksOf(site)
  const billed = bills.filter(({ billing_month }) => Number(billing_month) === month)
  const [from, until] = [firstDay(billed), firstDay(bills.filter(({ billing_month }) => Number(billing_month) > month))]
  const paid = payments.filter((one) => isReceived(one) && dateOf(one) >= from && dateOf(one) < until)
  const isWithin = ({ flat_no }: { flat_no: string }) => flat_no.startsWith(part)
  return { bills: billed.filter(isWithin), payments: paid.filter(isWithin).reverse() }
}

const analytics: Handler = ({ query }, site) => {
  const month = Number(query.billing_month) || lastMonth(site)
  const towers = new Set(monthOf(site, month).bills.map(({ flat_no }) => flat_no.replace(/-.*/, '')))
  const groups = [...towers].sort().map((tower) => {
    const { bills, payments } = monthOf(site, month, `${tower}-`)
    return [tower, { pay: asText(sumAmounts(payments.map(worthOf))), bill: sumAmounts(bills.map(getBillTotal)) }]
  })
  return groups.length ? success(Object.fromEntries(groups)) : refusal('No bills were raised for this month.')
}

type List = (site: Site, part?: string) => { flat_no: string; amount: unknown }[]

const balances = (site: Site, part = '', sign = 1) =>
  unitsOf(site)
    .filter(({ flat_no }) => flat_no.startsWith(part))
    .map((unit) => ({ unit, balance: sign * booksOf(site).outstanding(unit) }))
    .filter(({ balance }) => balance > 0)

function owing(sign: number): List {
  return (site, part) => {
    const date = firstDay(monthOf(site, lastMonth(site)).bills)
    return balances(site, part, sign).map(({ unit, balance }) => ({
      flat_no: unit.flat_no,
      date,
      amount: asText(balance),
    }))
  }
}

const current = (site: Site, part?: string) => monthOf(site, lastMonth(site), part)

const bills: List = (site, part) =>
  current(site, part).bills.map(({ flat_no, bill_date, amount, tax }) => ({ flat_no, bill_date, amount, tax }))

const payments: List = (site, part) =>
  current(site, part).payments.map(({ flat_no, transaction_date_time, amount, tax }) => {
    return { flat_no, transaction_date_time, amount, tax }
  })

const summary: Handler = ({ params: { part } }, site) => {
  const total = (sign: number) => asText(sumAmounts(balances(site, part, sign).map(({ balance }) => balance)))
  const month = current(site, part)
  const [billAmt, payAmt] = [sumAmounts(month.bills.map(getBillTotal)), sumAmounts(month.payments.map(worthOf))]
  return success({ billAmt, payAmt, due: total(1), surplus: total(-1) })
}

function listRoutes(ofSociety: string, ofPart: string, list: List): Routes {
  const answer: Handler = (call, site) => {
    const rows = list(site, call.params.part)
    return { ...success(pagedReply(rows, call).data), metadata: { totalCount: rows.length } }
  }
  return { [`GET main/${ofSociety}/:page/:perPage`]: answer, [`GET main/${ofPart}/:part/:page/:perPage`]: answer }
}

const beyond: Handler = ({ params }, site) => {
  const found = balances(site, params.part).filter(({ balance }) => balance > Number(params.amount))
  const rows = found.map(({ unit, balance }) => ({ flat_no: unit.flat_no, name: unit.name, bal_amt: asText(balance) }))
  return rows.length ? success(rows) : refusal('Nothing was found.')
}

const accountStatement = ofUnit((unit, _, site) => {
  const isOwn = ({ user_id }: { user_id?: number }) => user_id === unit.id
  const { bills, payments } = booksOf(site)
  return {
    bill: bills
      .filter(isOwn)
      .map(({ bill_no, bill_date, amount, arears }) => ({ bill_no, bill_date, amount, arears, late_payment: null })),
    payment: payments
      .filter((one) => isOwn(one) && isReceived(one))
      .map((one) => ({ transaction_date: dateOf(one), amount: one.amount })),
  }
})

export const collectionRoutes: Routes = {
  'GET main/paymentAnalytics/:society': analytics,
  'GET main/billing/summary/society': summary,
  'GET main/billing/summary/clusterTower/:part': summary,
  ...listRoutes('billing/billsBySociety/current', 'billing/billsByClusterTower/current', bills),
  ...listRoutes('paymentsBySociety/current', 'paymentsByClusterTower/current', payments),
  ...listRoutes('societySurplusDueList/due', 'clusterTowerSurplusDueList/due', owing(1)),
  ...listRoutes('societySurplusDueList/surplus', 'clusterTowerSurplusDueList/surplus', owing(-1)),
  'GET main/balanceAmtByFlat/:month/:amount/:part': beyond,
  'GET main/accountStatement/:role/:unit': accountStatement,
}

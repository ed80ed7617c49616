// The amounts in the home's operations panel, computed from the books.
import { getBillTotal, type Bill } from '@/admin/books/bill'
import { sumAmounts } from '@/common/format/money'
import { getEntryDate, isReceived, getAmountWithTax } from '../books/Books'
import { toAmountText } from '../books/calculateBill'
import { getBooks } from '../books/sampleBooks'
import { getUnits } from '../books/plans'
import { withUnit } from '../books/routes'
import { pagedReply, refusal, success, type Handler, type Routes, type Site } from '../core/route'

const getLastBillingMonth = (site: Site) =>
  Math.max(0, ...getBooks(site).bills.map((bill) => Number(bill.billing_month)))

const getFirstDay = (bills: Bill[]) => bills.map(getEntryDate).sort()[0] ?? '9999'

/** The bills of a month, and the payments from its first bill until the first bill of the next month. */
function getMonthEntries(site: Site, month: number, unitPrefix = '') {
  const { bills, payments } = getBooks(site)
  const monthBills = bills.filter(({ billing_month }) => Number(billing_month) === month)
  const [from, until] = [
    getFirstDay(monthBills),
    getFirstDay(bills.filter(({ billing_month }) => Number(billing_month) > month)),
  ]
  const monthPayments = payments.filter(
    (one) => isReceived(one) && getEntryDate(one) >= from && getEntryDate(one) < until,
  )
  const hasPrefix = ({ flat_no }: { flat_no: string }) => flat_no.startsWith(unitPrefix)
  return { bills: monthBills.filter(hasPrefix), payments: monthPayments.filter(hasPrefix).reverse() }
}

const listCollectionByTower: Handler = ({ query }, site) => {
  const month = Number(query.billing_month) || getLastBillingMonth(site)
  const towers = new Set(getMonthEntries(site, month).bills.map(({ flat_no }) => flat_no.replace(/-.*/, '')))
  const groups = [...towers].sort().map((tower) => {
    const { bills, payments } = getMonthEntries(site, month, `${tower}-`)
    return [
      tower,
      { pay: toAmountText(sumAmounts(payments.map(getAmountWithTax))), bill: sumAmounts(bills.map(getBillTotal)) },
    ]
  })
  return groups.length ? success(Object.fromEntries(groups)) : refusal('No bills were raised for this month.')
}

type ListRows = (site: Site, unitPrefix?: string) => { flat_no: string; amount: unknown }[]

const getPositiveBalances = (site: Site, unitPrefix = '', sign = 1) =>
  getUnits(site)
    .filter(({ flat_no }) => flat_no.startsWith(unitPrefix))
    .map((unit) => ({ unit, balance: sign * getBooks(site).getOutstanding(unit) }))
    .filter(({ balance }) => balance > 0)

function createBalanceList(sign: number): ListRows {
  return (site, unitPrefix) => {
    const date = getFirstDay(getMonthEntries(site, getLastBillingMonth(site)).bills)
    return getPositiveBalances(site, unitPrefix, sign).map(({ unit, balance }) => ({
      flat_no: unit.flat_no,
      date,
      amount: toAmountText(balance),
    }))
  }
}

const getCurrentMonth = (site: Site, unitPrefix?: string) =>
  getMonthEntries(site, getLastBillingMonth(site), unitPrefix)

const listBills: ListRows = (site, unitPrefix) =>
  getCurrentMonth(site, unitPrefix).bills.map(({ flat_no, bill_date, amount, tax }) => ({
    flat_no,
    bill_date,
    amount,
    tax,
  }))

const listPayments: ListRows = (site, unitPrefix) =>
  getCurrentMonth(site, unitPrefix).payments.map(({ flat_no, transaction_date_time, amount, tax }) => {
    return { flat_no, transaction_date_time, amount, tax }
  })

const getMonthSummary: Handler = ({ params: { part } }, site) => {
  const sumBalances = (sign: number) =>
    toAmountText(sumAmounts(getPositiveBalances(site, part, sign).map(({ balance }) => balance)))
  const month = getCurrentMonth(site, part)
  const [billAmt, payAmt] = [
    sumAmounts(month.bills.map(getBillTotal)),
    sumAmounts(month.payments.map(getAmountWithTax)),
  ]
  return success({ billAmt, payAmt, due: sumBalances(1), surplus: sumBalances(-1) })
}

function createListRoutes(societyPath: string, partPath: string, getRows: ListRows): Routes {
  const listPage: Handler = (call, site) => {
    const rows = getRows(site, call.params.part)
    return { ...success(pagedReply(rows, call).data), metadata: { totalCount: rows.length } }
  }
  return {
    [`GET main/${societyPath}/:page/:perPage`]: listPage,
    [`GET main/${partPath}/:part/:page/:perPage`]: listPage,
  }
}

const listBalancesAbove: Handler = ({ params }, site) => {
  const balances = getPositiveBalances(site, params.part).filter(({ balance }) => balance > Number(params.amount))
  const rows = balances.map(({ unit, balance }) => ({
    flat_no: unit.flat_no,
    name: unit.name,
    bal_amt: toAmountText(balance),
  }))
  return rows.length ? success(rows) : refusal('Nothing was found.')
}

const accountStatement = withUnit((unit, _, site) => {
  const isOfUnit = ({ user_id }: { user_id?: number }) => user_id === unit.id
  const { bills, payments } = getBooks(site)
  return {
    bill: bills
      .filter(isOfUnit)
      .map(({ bill_no, bill_date, amount, arears }) => ({ bill_no, bill_date, amount, arears, late_payment: null })),
    payment: payments
      .filter((one) => isOfUnit(one) && isReceived(one))
      .map((one) => ({ transaction_date: getEntryDate(one), amount: one.amount })),
  }
})

export const collectionRoutes: Routes = {
  'GET main/paymentAnalytics/:society': listCollectionByTower,
  'GET main/billing/summary/society': getMonthSummary,
  'GET main/billing/summary/clusterTower/:part': getMonthSummary,
  ...createListRoutes('billing/billsBySociety/current', 'billing/billsByClusterTower/current', listBills),
  ...createListRoutes('paymentsBySociety/current', 'paymentsByClusterTower/current', listPayments),
  ...createListRoutes('societySurplusDueList/due', 'clusterTowerSurplusDueList/due', createBalanceList(1)),
  ...createListRoutes('societySurplusDueList/surplus', 'clusterTowerSurplusDueList/surplus', createBalanceList(-1)),
  'GET main/balanceAmtByFlat/:month/:amount/:part': listBalancesAbove,
  'GET main/accountStatement/:role/:unit': accountStatement,
}

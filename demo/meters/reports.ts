import { sumAmounts } from '@/common/format/money'
import { isReceived, totalOf } from '../books/Books'
import { asText } from '../books/draftBill'
import { booksOf } from '../books/history'
import { unitsOf } from '../books/plans'
import { toBillingMonth } from '../core/records'
import { pagedReply, success, type Handler, type Routes, type Site } from '../core/route'
import { dayFromToday, nthInCycle } from '../core/sample'
import { listedReadings } from './readings'
import { CASES, findMeter, metersOf, SOCIETY, vendorSites } from './store'

const online = (site: Site) => metersOf(site).filter(({ site_code }) => site_code)

/** Two runs for each vendor's site. The villas' first one fails, and the third site has no meters. */
const runsOf = (site: Site, date: string) =>
  ['00:30', '03:30'].flatMap((time, round) =>
    vendorSites(site).map(({ site_code, service }) => {
      const size = online(site).filter((meter) => meter.site_code === site_code).length
      const hasFailed = !round && service === 'CAPITAL'
      const data = JSON.stringify(hasFailed ? { error: 'The vendor did not answer in time.' } : { fetched: { size } })
      return { site_code, service, created_at: `${date} ${time}:00`, processed: hasFailed ? -1 : size, data }
    }),
  )

const summary: Handler = ({ query }, site) => {
  const data = {
    total_meters: metersOf(site).length,
    online_meters: String(online(site).length),
    sync_detail: Object.fromEntries(runsOf(site, query.date ?? dayFromToday()).map((run, n) => [901 + n, run])),
    no_consumption: metersOf(site)
      .filter(({ unit_no, status }) => status === 'DOWN' || unit_no === CASES.outOfReach)
      .map(({ unit_no }) => ({ unit_no })),
  }
  return success(data, query.send_email && 'The report has been e-mailed.')
}

const READING_ERRORS = [
  'No reading was received.',
  'The GRID reading is below the previous one.',
  'The DG reading jumped.',
]

const readingErrors: Handler = ({ query }, site) =>
  success(
    online(site)
      .filter(({ id }) => id % 13 === 4)
      .map(({ unit_no }, n) => ({ flat_no: unit_no, error_message: nthInCycle(READING_ERRORS, n) }))
      .filter(({ flat_no }) => flat_no.startsWith(query.unit_like ?? '')),
  )

/** Consumption, bills and payments by month, the oldest first. */
const monthly: Handler = (_, site) => {
  const readings = metersOf(site).flatMap((meter) => listedReadings(site, meter).filter((row) => row.consumption_grid))
  const { bills, payments } = booksOf(site)
  const reading = [...new Set(readings.map(({ date_time }) => toBillingMonth(date_time)))].sort().map((month) => {
    const own = readings.filter(({ date_time }) => toBillingMonth(date_time) === month)
    const [gridUnit, dgUnit] = [own.map((row) => row.consumption_grid), own.map((row) => row.consumption_dg)].map(
      sumAmounts,
    )
    return { readingMonth: month, gridUnit, dgUnit }
  })
  const summary = [...new Set(bills.map((bill) => String(bill.billing_month)))].sort().map((month) => {
    const billed = bills.filter((bill) => String(bill.billing_month) === month)
    const paid = payments.filter((one) => isReceived(one) && toBillingMonth(one.transaction_date_time) === month)
    const total = asText(sumAmounts(billed.flatMap((bill) => [bill.cur_amt, bill.cur_tax])))
    return { billing_Month: month, total, payment: asText(totalOf(paid)) }
  })
  return { reading, summary }
}

export const meterReportRoutes: Routes = {
  [`GET ${SOCIETY}/summaryreport`]: summary,
  [`GET ${SOCIETY}/meter/incomplete`]: (call, site) =>
    pagedReply(
      metersOf(site).filter(({ tp_uid }) => !tp_uid),
      call,
    ),
  [`GET ${SOCIETY}/meter/notfound`]: (call, site) =>
    pagedReply(
      unitsOf(site)
        .filter(({ flat_no }) => !findMeter(site, flat_no, 0))
        .map(({ flat_no }) => ({ unit_no: flat_no, display_unit_no: flat_no })),
      call,
    ),
  'GET main/report/meterreadingerrors': readingErrors,
  'GET main/reportSummary': monthly,
}

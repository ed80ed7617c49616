import { sumAmounts } from '@/common/format/money'
import { isReceived, sumRowAmounts } from '../books/Books'
import { toAmountText } from '../books/calculateBill'
import { getBooks } from '../books/sampleBooks'
import { getUnits } from '../books/plans'
import { toBillingMonth } from '../core/records'
import { pagedReply, success, type Handler, type Routes, type Site } from '../core/route'
import { dayFromToday, nthInCycle } from '../core/sampleHelpers'
import { getReadingRows } from './readings'
import { CASE_UNITS, findMeter, getMeters, SOCIETY_PATH, vendorSites } from './store'

const getOnlineMeters = (site: Site) => getMeters(site).filter(({ site_code }) => site_code)

/** The readings of each vendor site are loaded twice a day. The first run fails for the villas. */
const createSyncRuns = (site: Site, date: string) =>
  ['00:30', '03:30'].flatMap((time, round) =>
    vendorSites(site).map(({ site_code, service }) => {
      const meterCount = getOnlineMeters(site).filter((meter) => meter.site_code === site_code).length
      const hasFailed = !round && service === 'CAPITAL'
      const data = JSON.stringify(
        hasFailed ? { error: 'The vendor did not answer in time.' } : { fetched: { size: meterCount } },
      )
      return { site_code, service, created_at: `${date} ${time}:00`, processed: hasFailed ? -1 : meterCount, data }
    }),
  )

const getSummaryReport: Handler = ({ query }, site) => {
  const data = {
    total_meters: getMeters(site).length,
    online_meters: String(getOnlineMeters(site).length),
    sync_detail: Object.fromEntries(createSyncRuns(site, query.date ?? dayFromToday()).map((run, n) => [901 + n, run])),
    no_consumption: getMeters(site)
      .filter(({ unit_no, status }) => status === 'DOWN' || unit_no === CASE_UNITS.outOfReach)
      .map(({ unit_no }) => ({ unit_no })),
  }
  return success(data, query.send_email && 'The report has been e-mailed.')
}

const READING_ERRORS = [
  'No reading was received.',
  'The GRID reading is below the previous one.',
  'The DG reading jumped.',
]

const listReadingErrors: Handler = ({ query }, site) =>
  success(
    getOnlineMeters(site)
      .filter(({ id }) => id % 13 === 4)
      .map(({ unit_no }, n) => ({ flat_no: unit_no, error_message: nthInCycle(READING_ERRORS, n) }))
      .filter(({ flat_no }) => flat_no.startsWith(query.unit_like ?? '')),
  )

/** Consumption, bills and payments by month, the oldest first. */
const getMonthlyFigures: Handler = (_, site) => {
  const readings = getMeters(site).flatMap((meter) => getReadingRows(site, meter).filter((row) => row.consumption_grid))
  const { bills, payments } = getBooks(site)
  const reading = [...new Set(readings.map(({ date_time }) => toBillingMonth(date_time)))].sort().map((month) => {
    const monthReadings = readings.filter(({ date_time }) => toBillingMonth(date_time) === month)
    const [gridUnit, dgUnit] = [
      monthReadings.map((row) => row.consumption_grid),
      monthReadings.map((row) => row.consumption_dg),
    ].map(sumAmounts)
    return { readingMonth: month, gridUnit, dgUnit }
  })
  const summary = [...new Set(bills.map((bill) => String(bill.billing_month)))].sort().map((month) => {
    const monthBills = bills.filter((bill) => String(bill.billing_month) === month)
    const monthPayments = payments.filter(
      (payment) => isReceived(payment) && toBillingMonth(payment.transaction_date_time) === month,
    )
    const total = toAmountText(sumAmounts(monthBills.flatMap((bill) => [bill.cur_amt, bill.cur_tax])))
    return { billing_Month: month, total, payment: toAmountText(sumRowAmounts(monthPayments)) }
  })
  return { reading, summary }
}

export const meterReportRoutes: Routes = {
  [`GET ${SOCIETY_PATH}/summaryreport`]: getSummaryReport,
  [`GET ${SOCIETY_PATH}/meter/incomplete`]: (call, site) =>
    pagedReply(
      getMeters(site).filter(({ tp_uid }) => !tp_uid),
      call,
    ),
  [`GET ${SOCIETY_PATH}/meter/notfound`]: (call, site) =>
    pagedReply(
      getUnits(site)
        .filter(({ flat_no }) => !findMeter(site, flat_no, 0))
        .map(({ flat_no }) => ({ unit_no: flat_no, display_unit_no: flat_no })),
      call,
    ),
  'GET main/report/meterreadingerrors': listReadingErrors,
  'GET main/reportSummary': getMonthlyFigures,
}

/*
 * Drives the report controller against the demo service and checks the requests it sends and the
 * rows, columns, totals and messages that result. `openReport` opens the shell, starts the
 * controller and only then sets the selection, so each test triggers its own search or preview
 * afterwards. Tests that need particular data set a reply before they load the report; the
 * comparison of totals uses the sample books instead.
 */
import { getBooks } from '@demo/books/sampleBooks'
import { dateInMonth } from '@demo/core/sampleHelpers'
import { expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { formatMoney, sumAmounts } from '@/common/format/money'
import { demo, startController, getShownMessages } from '@/common/testing/harness'
import { getCellText } from '@/common/ui/lists/Column'
import { createTotalsRow } from '@/common/ui/lists/totals'
import { billPreviewV2, getBillSummaryV2 } from '../openMonthFiles'
import { BillPayReportController } from './BillPayReportController'
import type { ReportSelection } from './reportRequests'

/**
 * The empty month replaces whatever the controller held after starting, so a test that passes no
 * month has none.
 */
async function openReport(selection: Partial<ReportSelection>) {
  await openShell()
  const report = await startController(new BillPayReportController())
  Object.assign(report.billDetail, { billing_month: '', from_date: '2024-01-01', to_date: '2024-03-31' }, selection)
  return report
}

const PERIOD = '2024-01-01/2024-03-31'
const billing_month = '2024-03'

// The cases cover how the chosen units change the path. A tower takes precedence over its cluster,
// and a unit over its tower. In the last case only the unit B-101 is chosen, so its tower B has to
// be looked up.
test.each<[Partial<ReportSelection>, string]>([
  [{ report_type: 'Bill' }, `getBillDetailsBySociety/${PERIOD}/1/20`],
  [{ report_type: 'Debit', units: { cluster: 'E' } }, `getDebitDetailsLikeUnit/${PERIOD}/E/1/20`],
  [{ report_type: 'Payment', units: { tower: 'A', unit: 'A-101' } }, `getPaymentDetailsByUnit/${PERIOD}/A-101/1/20`],
  [{ billing_month }, 'billSummaryByBillingMonth/202403'],
  [{ billing_month, units: { cluster: 'E', tower: 'E1' } }, 'billSummaryByBillingMonth/202403/E1/bill'],
  [{ billing_month, units: { unit: 'B-101' } }, 'billSummaryByBillingMonth/202403/B/NULL/B-101'],
])('%j requests %s', async (selection, path) => {
  const report = await openReport(selection)
  await report.search()
  expect(demo.requests.at(-1)?.path).toBe(`main/${path}`)
  // A search that finds nothing must end as an empty list, not as a failure.
  expect([report.pages.rows, report.pages.failed]).toEqual([[], false])
})

test('the summary of all pages has the same total as the bills, even if all pages are loaded twice', async () => {
  const month = dateInMonth(-1).slice(0, 7)
  const report = await openReport({ billing_month: month, bill_type: 1 })
  await report.search()
  await report.pages.loadAll()
  // The second call must not append rows that are already there; the row count below would reveal
  // duplicates.
  await report.pages.loadAll()
  const bills = getBooks(demo.site).bills.filter((bill) => bill.bill_date.startsWith(month) && bill.bill_type === 1)
  const { columns, table } = report
  const totals = createTotalsRow(columns, table.rows, true)!
  expect(table.rows).toHaveLength(bills.length)
  // The expected total is calculated from the books, as the current amount plus its tax for each
  // bill, independently of the report's own parsing.
  expect(totals[columns.findIndex(({ label }) => label === 'Total Charges')]).toBe(
    formatMoney(sumAmounts(bills.flatMap((bill) => [bill.cur_amt, bill.cur_tax]))),
  )
})

test('billed and received amounts get separate columns', async () => {
  // One amount is a number and the other a string, as both must be accepted. A-102 has no charges,
  // so it gets no row.
  const charges = { 12: { cur: { tamt: 1450.5 }, rec: { tamt: '400' } }, opn_amt: 10, bal_amt: -1200.25 }
  const data = [{ unitNo: 'A-101', currentCharges: JSON.stringify(charges) }, { unitNo: 'A-102' }]
  const metadata = { count: 2, sum: { 12: { tamt: 9000.1 } } }
  demo.setReply('GET main/getBillDetailsBySociety/*', { status: 'success', data, metadata })
  const report = await openReport({ report_type: 'Bill' })
  await report.search()
  const cells = report.columns.map((column) => [
    column.label,
    ...report.table.rows.map((row) => getCellText(column, row)),
    column.total,
  ])
  // The unit column is cut off, and charges that A-101 doesn't have are filtered out by their
  // dash. The service's total of 9000.1 belongs to the billed amounts in this report, so the
  // received column has no total.
  expect(cells.slice(1).filter(([, cell]) => cell !== '-')).toEqual([
    ['Sinking Fund (Billed)', '1,450.50', '9,000.100'],
    ['Sinking Fund (Received)', '400.00', '-'],
    ['Opening Balance', '10.00 (Debit)', '10.00'],
    ['Closing balance', '1,200.25 (Credit)', '-1,200.25'],
  ])
})

test('a preview requires units, names each unit that failed, and ends with the next search', async () => {
  // A known code is shown as its text, while an unknown one such as `ERX` is shown as it is.
  const errors = { 'E1-101': ['ERBL01', 'ERX'], 'E1-102': ['ERBL06'] }
  demo.setReply('POST main/generatePreviewBillsByUsers', {
    status: 'success',
    data: [{ bill: {} }],
    metadata: { errors },
  })
  const report = await openReport({ billing_month })
  await report.itsPreview()
  expect(getShownMessages()).toEqual(['warning: Please select at least one cluster for Preview of Bill!'])

  report.billDetail.units = { unit: 'A-101' }
  await report.itsPreview()
  // The month is sent without its dash, and the unit as the id of its user.
  expect(demo.requests.at(-1)?.body).toEqual({ billing_cycle: '202403', user_ids: [4] })
  expect(report.table.rows).toHaveLength(1)
  expect(report.metadata.display?.billPrevError).toEqual([
    'E1-101: Unit No area(Sqft) not provided!; ERX',
    'E1-102: GRID reading not available!',
  ])

  // The preview flag must not stick: a normal search sends a GET request again and drops the
  // reasons of the preview.
  await report.search()
  expect([demo.requests.at(-1)?.method, report.metadata.display]).toEqual(['GET', undefined])
})

test('a bill that cannot be parsed makes the summary fail', async () => {
  // The JSON text is cut off after the colon, so the row has a bill in the reply but none after
  // parsing.
  demo.setReply('GET main/billSummaryByBillingMonth/:month', { status: 'success', data: [{ bill: '{"11":' }] })
  const report = await openReport({ billing_month })
  await report.search()
  expect(report.pages.reason).toBe('Summary cannot be displayed !!')
})

test("opening a month's files requires a month, and sends ALL for the whole society", async () => {
  // The replaced function keeps windows from opening and records the addresses.
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  await openShell()
  getBillSummaryV2({ units: {} })
  expect(getShownMessages()).toEqual(['warning: Please select Billing Cycle!'])
  getBillSummaryV2({ units: {}, billing_month, bill_type: 'ALL' })
  // A month given as the number 202403 must lead to the same digits as the text `2024-03` above.
  billPreviewV2({ units: { tower: 'B' }, billing_month: 202403, bill_type: 2 })
  expect(open.mock.calls.map(([address]) => address)).toEqual([
    expect.stringContaining(
      'getBillsByBillingMonthv2?bill_type=ALL&flat_like=ALL&bill_month=202403&export=1&api-token=',
    ),
    expect.stringContaining(
      'v2/generatePreviewBillsByUsers?billing_cycle=202403&unit_like=B&export=1&bill_type=2&api-token=',
    ),
  ])
})

import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo } from '@/common/testing/harness'
import { BillReportController } from './BillReportController'

const summary = JSON.stringify([0, 0, '10.10', 0, 100.2, 110.3, 0, 0, 0, 0, 5])
const REPORT = {
  detail: [
    { flat_no: 'A-1', summary, payment: '50.05', adjustment: 1 },
    { flat_no: 'a-2', summary, payment: 0 },
    { flat_no: 'C-1', summary: '', payment: 70 },
  ],
  readingDetail: [
    { flat_no: 'A-1', gridUnit: '10.5', dgUnit: 2 },
    { flat_no: 'B-1', gridUnit: 7 },
  ],
}

test('totals only include bills with a summary, and a refused search keeps the shown report', async () => {
  demo.setReply('GET main/reportDetail/:month', REPORT)
  const report = await openScreen(BillReportController)
  await report.searchItems()
  expect(report.billSummary).toEqual({ arr: 20.2, curr: 200.4, amt: 220.6, sur: 10, pay: 50.05, adj: 1, con: 12.5 })
  expect(report.shownReport?.towerSummary).toMatchObject([
    { tower: 'A', amt: 220.6, con: 12.5 },
    { tower: 'B', amt: 0, con: 7 },
  ])

  report.isUnpaid = true
  demo.setReply('GET main/reportDetail/:month', { status: 'error', message: 'Too many' })
  await report.searchItems()
  expect([report.failureReason, report.data.length, report.billSummary.amt]).toEqual(['Too many', 1, 110.3])
})

import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, getShownMessages } from '@/common/testing/harness'
import { getCellText } from '@/common/ui/lists/Column'
import { BillNotGeneratedReportController, UNBILLED_COLUMNS } from './BillNotGeneratedReportController'
import { BillProactiveController } from './BillProactiveController'

test('bills not generated: error codes are shown as text, and rebuilding the list duplicates no unit', async () => {
  const report = await openScreen(BillNotGeneratedReportController)
  report.billDetail = { billing_month: '2024-03', units: { unit: 'A-201' } }
  await report.getBillsNotGenerated()
  await report.synchroniseReport()
  expect(demo.requests.at(-1)?.path).toBe('main/getErrorByFlatClusterTower/202403/A-201/1/20')
  expect(report.pages.rows).toHaveLength(1)
  const row = { ...report.pages.rows[0]!, errors: '{"14":["ERBL06"]}' }
  expect(getCellText(UNBILLED_COLUMNS.at(-1)!, row)).toBe('Grid Power: GRID reading not available!')
})

test('bills not generated: the report opens with the last month that has bills', async () => {
  demo.setReply('GET main/lastBillMonth', () => 202403)
  const report = await openScreen(BillNotGeneratedReportController)
  expect(report.billDetail.billing_month).toBe('2024-03')
  expect(demo.requests.at(-1)?.path).toBe('main/getAllErrorData/202403/1/20')
})

test('bills not generated: a success with only a message lists no rows', async () => {
  demo.setReply('GET main/getAllErrorData/*', { status: 'success', message: 'All were generated', data: [{}] })
  const report = await openScreen(BillNotGeneratedReportController)
  report.billDetail.billing_month = '2024-03'
  await report.getBillsNotGenerated()
  expect([report.pages.rows, report.notice]).toEqual([[], 'All were generated'])
})

test('the check before a bill run covers the whole month and lists only units that the society knows', async () => {
  const data = { 'A-102': { RD: true }, 'Z-9': { PT: true } }
  demo.setReply('GET main/:society/:like/getproactiveerrorunits', { status: 'success', data })
  const check = await openScreen(BillProactiveController)
  check.selectedItem = { unitLike: 'A', billing_month: '2024-02', types: ['BD', 'PT'] }
  await check.getProactiveReport()
  expect(getShownMessages()).toEqual(['warning: Please Enter Valid Input!'])

  check.selectedItem.unitLike = 'A-'
  await check.getProactiveReport()
  expect(demo.requests.at(-1)?.query).toMatchObject({ fromDate: '2024-02-01', toDate: '2024-02-29', option: 'PT#BD' })
  expect(check.units.rows).toMatchObject([{ flat_no: 'A-102', missingItems: { RD: true } }])
})

import { success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { charges } from '@/admin/books/charge'
import { openScreen, openShell } from '@/admin/testing/openScreen'
import { today } from '@/common/format/dates'
import { demo, startController } from '@/common/testing/harness'
import { PaymentReportController } from '../summary/PaymentReportController'
import { describeTotals } from './columns'
import { PaymentReportsController } from './PaymentReportsController'

const paymentRoute = (path: string) => `GET payment/v1/society/:society/${path}`

const ROWS = [
  { id: 1, type: 'PAYMENT', amount: '1000.10', data: '{"TDS":"20.1"}' },
  { id: 2, type: 'PAYMENT', amount: 0.2, data: null },
  { id: 3, type: 'DEBIT', amount: '500', data: '{"cgst":45}' },
  { id: 4, type: 'CREDIT', amount: '200' },
]

test.each([
  ['all', 'Payments: 1,000.30 · Debit Notes: 500.00 · Credit Notes: 200.00 · TDS: 20.10 · CGST: 45.00'],
  ['tds', 'Payments: 1,000.10 · TDS: 20.10'],
])('the report of type %s has separate totals for notes and payments', async (type, totals) => {
  demo.setReply(paymentRoute('getpayments'), success(ROWS))
  const { list } = await openScreen(PaymentReportsController, { path: `/report/payment/${type}` })
  expect(describeTotals(list.table.matchingRows)).toBe(totals)
  expect(demo.getRequests(paymentRoute('getpayments'))[0]!.query).toMatchObject({
    to_date: `${today()} 23:59:59`,
    flat_no: '',
    get_all: '',
  })
})

test('the position of a charge decides whether it is for electricity or common areas, and all taxes are added up', async () => {
  const bill = JSON.stringify(
    Object.fromEntries([1, 2, 3, 4].map((id) => [id, { cur: { tamt: id * 100, SGST: 0.1, CGST: '0.2' } }])),
  )
  const bills = [JSON.stringify({ 7: { bill_no: 'B7', bill } }), '[]']
  demo.setReply(paymentRoute('getpaymentsandbillreport'), success(bills.map((bills) => ({ ...ROWS[0], bills }))))
  const report = await openScreen(PaymentReportsController, { path: '/report/payment/all' })
  // The charges are added after another screen has loaded the list of charges.
  await charges.load()
  demo.setReply('GET main/getAllChargesName', success([0, 9, 10].map((disp_order, n) => ({ id: n + 1, disp_order }))))
  await report.showReport('bills')
  expect(report.list.rows.map(({ billTotals }) => billTotals)).toEqual([
    { invoices: ['B7'], elect: 200, CAM: 300, sgst: 0.3, cgst: 0.6 },
    { invoices: [], elect: 0, CAM: 0, sgst: 0, cgst: 0 },
  ])
})

test('the older summary counts everything except cheques as cash, and groups units by their first letter', async () => {
  const paymentDetailByMonth = [
    { flat_no: 'a-1', amount: '0.10', payment_mode: 1 },
    { flat_no: 'A-2', amount: 0.2, payment_mode: 4 },
    { flat_no: 'B-1', payment_mode: 2 },
  ]
  demo.setReply('GET main/reportPaymentDetailByMonth/:month', { paymentSummaryByMonth: [{}], paymentDetailByMonth })
  await openShell()
  expect((await startController(new PaymentReportController())).towers).toEqual([
    { tower: 'A', amt: 0.3, cheq: 0.1, cash: 0.2 },
    { tower: 'B', amt: 0, cheq: 0, cash: 0 },
  ])
})

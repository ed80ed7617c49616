import { success } from '@demo/core/route'
import { beforeEach, expect, test } from 'vitest'
import { today } from '@/common/format/dates'
import { demo, startController } from '@/common/testing/harness'
import type { UnitChoice } from '@/common/ui/inputs/unitChoice'
import { SOAReportController } from '../accounting/statements/SOAReportController'
import { DuesController } from '../billing/bills/dues/DuesController'
import { UnitMapping } from '../billing/plans/mapping/UnitMapping'
import { BillPayReportController } from '../billing/reports/charges/BillPayReportController'
import { CanceledBillController } from '../billing/reports/exceptions/CanceledBillController'
import { PaymentReportsController } from '../payments/reports/PaymentReportsController'
import { openScreen, openShell } from './openScreen'

// The demo site has the towers E1 and E10. Here, it also has a unit A-10, whose number begins like those of A-101 and
// A-1001.
beforeEach(() => {
  demo.site.users.find(({ flat_no }) => flat_no === 'A-201')!.flat_no = 'A-10'
})

const REPORTS: [name: string, loadUnitNumbers: (units: UnitChoice) => Promise<string[]>][] = [
  [
    'the payment report',
    async (units) => {
      const screen = await openScreen(PaymentReportsController)
      screen.pmtReport = { units, from_date: '2000-01-01', to_date: today() }
      await screen.loadReport()
      return screen.list.rows.map(({ flat_no }) => flat_no)
    },
  ],
  [
    'the list of dues',
    async (units) => {
      await openShell()
      const dues = await startController(new DuesController())
      await dues.getPaymentDue({ units })
      return dues.billsDue.table.picked.map(({ flat_no }) => flat_no)
    },
  ],
  [
    'the list of deleted bills',
    async (units) => {
      await openShell()
      const bills = ['E1-101', 'E10-101', 'A-10', 'A-101'].map((flat_no) => ({ flat_no }))
      demo.setReply('GET main/cancledbill', success(bills))
      const deleted = await startController(new CanceledBillController())
      deleted.billDetail.units = units
      await deleted.getCancledBill()
      return deleted.list.table.rows.map(({ flat_no }) => flat_no)
    },
  ],
  [
    'the statement of account',
    async (units) => {
      const screen = await openScreen(SOAReportController)
      screen.units = units
      await screen.getSoaReport()
      return screen.report.rows.map(({ unit }) => unit)
    },
  ],
]

test.each(REPORTS)('%s of tower E1 leaves out tower E10, and that of unit A-10 leaves out A-101', async (_, load) => {
  const towers = (await load({ tower: 'E1' })).map((number) => number.split('-')[0])
  expect(new Set(towers)).toEqual(new Set(['E1']))
  expect((await load({ unit: 'A-10' })).filter((number) => number !== 'A-10')).toEqual([])
})

test('a bill plan gets only the units of the chosen tower', async () => {
  await openShell()
  const mapping = await startController(new UnitMapping())
  await mapping.changeUserMapBill({ id: 2, code: 'ELE', name: 'Electricity' })
  mapping.setArea({ tower: 'E1' })
  await mapping.mapUserWithBill()
  const { users } = demo.getBodies('POST main/:society/associateuserbilltype')[0]!
  expect(new Set(users.map((number: string) => number.split('-')[0]))).toEqual(new Set(['E1']))
})

test('the preview of a bill run for tower E1 includes tower E10, because the bill run does so too', async () => {
  await openShell()
  const report = await startController(new BillPayReportController())
  Object.assign(report.billDetail, { billing_month: today().slice(0, 7), units: { tower: 'E1' } })
  await report.itsPreview()
  const { user_ids } = demo.getBodies('POST main/generatePreviewBillsByUsers')[0]!
  const numbers = demo.site.users.filter(({ id }) => user_ids.includes(id)).map(({ flat_no }) => flat_no!.split('-')[0])
  expect(new Set(numbers)).toEqual(new Set(['E1', 'E10']))
})

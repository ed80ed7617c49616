/*
 * Tests the export screen and the bridge that opens an address with the data of a voucher or a
 * period. The export test compares the bodies sent to the demo server, and the bridge test
 * replaces `window.open` and reads the addresses from its calls.
 */
import { expect, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { today } from '@/common/format/dates'
import { demo, getShownMessages } from '@/common/testing/harness'
import { IncomeExpenseController } from '../IncomeExpenseController'
import { exportToTally, exportToTallyBulk } from '../vouchers/tallyBridge'
import { TallyBillController } from './TallyBillController'

test('an export sends the fields of its kind, and only a successful export empties the dates', async () => {
  const tally = await openScreen(TallyBillController)
  // The month and the dates are both filled in, so the bodies below show that each kind sends just
  // its own fields.
  tally.generateObj = { bill_month: '2024-04', from_date: '2024-04-01', to_date: today() }
  tally.path = 'billxml'
  await tally.generateXML()
  expect(getShownMessages()).toEqual(['error: There is nothing to export.'])
  // The dates are not filled in again. The second body therefore also proves that the failed
  // export left them in the form.
  Object.assign(tally, { path: 'payxml', plan_id: 1 })
  await tally.generateXML()

  expect(demo.getBodies('POST export/:kind/12')).toEqual([
    { bill_month: '202404' },
    { from_date: '2024-04-01', to_date: today(), plan_id: 1 },
  ])
  expect(tally.generateObj).toEqual({ bill_month: '2024-04', from_date: '', to_date: '' })
  expect(tally.lastExport).toMatchObject({
    xmlURL: expect.stringMatching(/xml$/),
    logURL: expect.stringMatching(/log$/),
  })
})

test('the bridge receives a period, or an entry with two lines, but no longer entry', async () => {
  await openScreen(IncomeExpenseController)
  const open = vi.spyOn(window, 'open').mockReturnValue({} as Window)
  const leg = (id: number) => ({ id, amount: 5 })
  const entry = { id: 1, transaction_id: 'V-1', date_time: '2024-04-05 10:00:00', amount: 5, remarks: 'Nuts & bolts' }
  // The first entry has three lines and must not be sent. The second has two, but its account 77
  // must not be sent either. Only the last one opens an address.
  for (const debits of [[leg(5002), leg(5001)], [leg(77)], [leg(5002)]]) {
    exportToTally({ ...entry, transaction_accounts_data: { debits, credits: [leg(1002)] } })
  }
  exportToTallyBulk({ from: '2024-04-01', to: '2025-03-31' })

  const [one, range, ...more] = open.mock.calls.map(([address]) => String(address).split('/bridge/tally?')[1])
  expect(more).toEqual([])
  // `decodeURI` leaves `%26` as it is, which shows that the "&" in the narration was encoded and
  // can't start a new parameter.
  expect(decodeURI(one!)).toBe(
    'transactionDate=2024-04-05&narration=Nuts %26 bolts&reference=V-1&voucherNumber=110' +
      '&crAccount=Cash in Hand&crGroup=Bank and Cash&drAccount=Repairs&drGroup=Expenses&amount=5',
  )
  // Inside the nested address, "AA" stands between the parameters where "&" would be, since a
  // plain "&" would end the `url` parameter.
  expect(range).toMatch(
    /^company=\w+&url=http.*\/12\/gettransactionsfordates\?from_date=2024-04-01AAto_date=2025-03-31AAapi-token=demo-token-1AAuser-id=1$/,
  )
})

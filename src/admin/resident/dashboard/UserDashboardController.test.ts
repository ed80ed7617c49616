/*
 * Checks which requests the resident's dashboard sends and what it calculates from provided
 * records. The first tests open the whole screen and count the recorded requests by path. The
 * complaint test starts its controller separately, and the last one calls the pure functions
 * without a screen.
 */
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, waitUntilSettled, getTopmostDialogProps, startController } from '@/common/testing/harness'
import { allDetail, getBalance, houseStatement } from './providedRecords'
import { MyComplaintsController } from './MyComplaintsController'
import { UserDashboardController } from './UserDashboardController'

const findRequests = (pattern: RegExp) => demo.requests.filter(({ path }) => pattern.test(path))

// Each row holds the role, the rights, the expected number of summary requests and that of meter
// requests. An opened meter sends two, for the reading and the status. The admin sends none
// despite the right, because `hasMeter` also requires the resident role.
test.each([
  ['admin', ['MTR.R'], 0, 0],
  ['resident', [], 1, 0],
  ['resident', ['MTR.R'], 1, 2],
] as const)(
  'the requests when a %s with the rights %j opens the dashboard',
  async (as, permissions, summaries, meterCalls) => {
    await openScreen(UserDashboardController, { as, permissions: [...permissions] })
    expect([findRequests(/billing\/summary/).length, findRequests(/(reading|meterstatus)$/).length]).toEqual([
      summaries,
      meterCalls,
    ])
  },
)

test('a double tap starts the meter once, and the demo meter can only be switched in the demo society', async () => {
  const { meter } = await openScreen(UserDashboardController, { as: 'resident' })
  await Promise.all([meter.startMeter(), meter.startMeter()])
  await meter.stopMeterDemo()
  // The single entry proves two things: the second tap was dropped, and `stopMeterDemo` sent
  // nothing.
  expect(findRequests(/(start|stop)meter/).map(({ body }) => body)).toEqual([
    { requested_by: 4, remarks: 'Request for start meter' },
  ])
})

test('after a new complaint, the list is loaded from the service and replaces the provided one', async () => {
  const { shell } = await openScreen(UserDashboardController, { as: 'resident' })
  // Set before the controller is created, because its field reads the records at construction.
  shell.vesqaDB = { complain: [{ id: -1 }] }
  const desk = await startController(new MyComplaintsController(shell))
  expect([desk.allcomplaints, findRequests(/my\/complaints/)]).toEqual([[{ id: -1 }], []])

  void desk.openNewComplaintDialog()
  await waitUntilSettled()
  // Calls the dialog's callback directly, as if a complaint had been logged, without filling in
  // the form.
  await (getTopmostDialogProps()!.onComplaintLogged as (nature: number) => unknown)(1)
  expect(desk.allcomplaints[0]).toMatchObject({ flat_no: 'A-101' })
})

test('the provided records result in a statement with a balance and in rows for each month', () => {
  const month = {
    bill_date: '2024-03-01',
    total: 100,
    pDate: '2024-03-09',
    payment: 130,
    aDate: '2024-03-20',
    adjAmt: 5,
  }
  const detail = houseStatement({ houseDetail: [month] })
  expect(detail).toMatchObject([{ debit: 100 }, { credit: 130, balance: -30 }, { descr: 'Adjustment', amount: '-5' }])
  // The bill of 100 minus the payment of 130 gives -30, an advance. The bill alone leaves 100, and
  // no entries give a plain 0 without decimals.
  expect([detail, detail.slice(0, 1), []].map(getBalance)).toEqual(['-30.00(Advance)', '100.00', '0'])

  const readings = { grid_reading_prev: 10, grid_reading_curr: 25, dg_reading_prev: 1, dg_reading_curr: 3 }
  const grid = allDetail({
    item_reading: [{ billing_month: 202402 }, { billing_month: 202403, ...readings }],
    bill: [{ id: 7, billing_month: '202403', bill_due_date: '2024-04-10', amount: 100 }],
    payment: [],
  })
  // The units are (25 - 10) + (3 - 1) = 17. The bill is found although its month is a string and
  // that of the reading a number. March comes first because the readings are reversed, and
  // February has no bill.
  expect(grid).toMatchObject([{ month: 'Mar-2024', units: 17, bills: [{ id: 7 }] }, { bills: [] }])
})

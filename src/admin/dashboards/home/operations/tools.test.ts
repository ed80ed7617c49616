import { SAMPLE_UNITS } from '@demo/books/plans'
import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen, openShell } from '@/admin/testing/openScreen'
import { getUsersOfChosenUnits } from '@/common/ui/inputs/unitChoice'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { ClusterTowerController } from './dues/ClusterTowerController'
import { DefaultersController } from './dues/DefaultersController'
import { QuickMessageController } from './message/QuickMessageController'
import { OwnComplaintsController } from './own-complaints/OwnComplaintsController'
import { StaffListController } from './staff/StaffListController'
import { UnitMeterController } from './unit/UnitMeterController'
import { UnitReportController } from './unit/UnitReportController'

const getLastPath = () => demo.requests.at(-1)!.path
const findUnit = ({ flat_no }: { flat_no: string }) => getUsersOfChosenUnits({ unit: flat_no })[0]

test.each([
  ['billAmt', 'billing/billsBySociety/current/1/20', 'billing/billsByClusterTower/current/A/2/20'],
  ['payAmt', 'paymentsBySociety/current/1/20', 'paymentsByClusterTower/current/A/2/20'],
  ['due', 'societySurplusDueList/due/1/20', 'clusterTowerSurplusDueList/due/A/2/20'],
  ['surplus', 'societySurplusDueList/surplus/1/20', 'clusterTowerSurplusDueList/surplus/A/2/20'],
] as const)('the list %s shows the chosen tower', async (name, ofSociety, ofTower) => {
  await openShell()
  const dues = await startController(new ClusterTowerController())
  await dues.showList(name)
  expect(getLastPath()).toBe(`main/${ofSociety}`)
  await dues.getclusterTowerSummary('A')
  await dues.pages.goToPage(2)
  expect(getLastPath()).toBe(`main/${ofTower}`)
})

test('defaulters are searched in the last billed month, and an empty result is not an error', async () => {
  await openShell()
  demo.setReply('GET main/lastBillMonth', () => 202503)
  const defaulters = await startController(new DefaultersController())
  await defaulters.searchFlat()
  expect(getShownMessages()).toEqual(['warning: Please enter inputs !!'])
  Object.assign(defaulters, { unitChoice: { tower: 'A' }, form: { amount: 0 } })
  await defaulters.searchFlat()
  expect([getLastPath(), defaulters.beyondFlat.table.rows.length]).toEqual(['main/balanceAmtByFlat/202503/0/A', 5])
  defaulters.form.amount = 9e9
  await defaulters.searchFlat()
  expect([defaulters.beyondFlat.rows, defaulters.beyondFlat.reason]).toEqual([[], undefined])
})

test("a unit's report never shows the returned cheques of the previous unit", async () => {
  const report = await openScreen(UnitReportController)
  await report.showTab('cheques')
  await report.searchByUnit(findUnit(SAMPLE_UNITS.returnedCheque))
  expect(report.chequePayment.rows).toMatchObject([{ flat_no: 'A-105', status: 'RETURNED' }])
  void report.showTab()
  void report.searchByUnit(findUnit(SAMPLE_UNITS.paidUp))
  expect(report.chequePayment.rows).toEqual([])
  expect((await waitUntilSettled(report)).chequePayment.rows).toEqual([])
})

test.each([
  ['UP', ['stopmeter', 'meterstatus']],
  ['DOWN', ['startmeter', 'meterstatus']],
  ['UNKNOWN', []],
])('for a meter with the status %s, the switch sends the requests %j without `force`', async (status, calls) => {
  await openShell()
  demo.setReply('GET meter/v1/society/:society/unit/:unit/meter', success({ unit_no: 'A-101', society_id: 12, status }))
  const meter = await startController(new UnitMeterController())
  await meter.loadUnitMeter('A-101')
  const before = demo.requests.length
  void meter.startStopRealMeter()
  await (status === 'UP' ? answerDialog({}) : waitUntilSettled())
  const sent = demo.requests.slice(before)
  expect([sent.map(({ path }) => path.split('/').at(-1)), sent[0]?.query.force]).toEqual([calls, undefined])
})

test('if the service refuses a message, an error is shown and the text stays in the form', async () => {
  const message = await openScreen(QuickMessageController)
  message.msgObj = { userId: [message.recipients[0]!.value], subject: 'Water', body: 'Off at noon' }
  const acceptAgain = demo.setReply('POST main/sendUserMessage', refusal('Not now'))
  await message.sendMessage()
  expect([getShownMessages(), message.msgObj.body]).toEqual([['error: Not now'], 'Off at noon'])
  acceptAgain()
  await message.sendMessage()
  expect(message.msgObj).toEqual({ userId: [], subject: '', body: '' })
})

test("a complaint stays open if closing it is refused; after it was closed, all of the technician's complaints are listed", async () => {
  expectLogged(/was changed/)
  await openShell({ as: 'groundstaff' })
  const controller = await startController(new OwnComplaintsController())
  await controller.getStaffComplaints('ALL')
  const complaint = controller.staffAllComplaints.rows.find((row) => controller.canClose(row) && !Number(row.ask_otp))!
  const acceptAgain = demo.setReply('PUT main/staff/updatecomplaint', refusal('Not now'))
  void controller.closeComplaint(complaint)
  await answerDialog({ remarks: 'Done' })
  expect(complaint.status).not.toBe('Closed')
  acceptAgain()
  const stored = demo.site.helpDesk.complaints.find(({ id }) => id === complaint.id)!
  const { status } = stored
  stored.status = 'Cancel'
  await answerDialog({ remarks: 'Done' })
  expect(stored.status).toBe('Cancel')
  stored.status = status
  stored.severity = 'Urgent'
  await answerDialog({ remarks: 'Done' })
  expect(stored).toMatchObject({ status: 'Closed', remarks: 'Done', severity: 'Urgent' })
  expect(demo.getRequests('GET main/staff/mycomplaints').at(-1)!.query.all).toBe('1')
  expect(controller.staffAllComplaints.rows.find(({ id }) => id === complaint.id)?.status).toBe('Closed')
})

test.each([
  [['admin', 'groundstaff'], 2],
  [['admin', 'supervisor'], 0],
])('if the staff have the roles %j, %i of them are listed', async (groups, count) => {
  await openShell()
  demo.setReply('GET main/getAllStaff', () => groups.map((group_name) => ({ group_name })))
  expect((await startController(new StaffListController())).table.total).toBe(count)
})

/*
 * Drives the unit dashboard through its public methods and checks the requests it sends and the
 * data it shows. The tests cover the two ways of getting a unit, a resident's own and an
 * administrator's choice, and what happens to replies, filters and plans when the unit changes.
 * Some replies are held back or refused to reach these cases.
 */
import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, waitUntilSettled, waitOneTurn } from '@/common/testing/harness'
import { ResidentDashboardController, type View } from './ResidentDashboardController'
import { SECTIONS } from './sections'

test('a resident sees every section of the own unit, even after choosing another unit', async () => {
  const screen = await openScreen(ResidentDashboardController, { as: 'resident' })
  // For a resident the argument is ignored, and the account of the signed-in user is used again.
  // The check for B-102 in all requests below depends on this.
  screen.chooseUnit('B-102')
  for (const view of [...Object.keys(SECTIONS), 'ledger', 'complaints'] as View[]) {
    screen.changeView(view)
    await waitUntilSettled()
    expect(screen.list.reason, view).toBeUndefined()
  }
  expect(JSON.stringify(demo.requests.map(({ path, query }) => [path, query]))).not.toContain('B-102')
  expect(demo.getRequests('GET main/getBillsByFlat/A-101')[0]!.query.page_no).toBe('3')
  expect(demo.getRequests('GET main/billing/houseStatement/4/1/20')[0]!.query.bill_type).toBe('1')
})

test('after an administrator has chosen another unit, nothing of the previous one is shown', async () => {
  const screen = await openScreen(ResidentDashboardController)
  // Without a unit the view is only remembered, so no bills are requested yet. They are loaded as
  // soon as a unit is chosen.
  screen.changeView('bills')
  expect(demo.getRequests('GET main/getBillsByFlat/:unit')).toEqual([])

  // Holds the bills and the details of A-101, so that they arrive after A-103 has been chosen.
  const releases = ['getBillsByFlat/A-101', 'userDetailsById/4'].map((path) => demo.holdReplies(`GET main/${path}`))
  screen.chooseUnit('A-101')
  // Gives the requests of the first unit time to go out. Otherwise there would be no late reply to
  // test.
  await waitOneTurn()
  // Sets a filter that the next choice of a unit has to reset to "All".
  screen.getComplaintByStatus('Hold')
  screen.chooseUnit('A-103')
  await waitOneTurn()
  for (const release of releases) release()
  await waitUntilSettled()
  // Puts the details and the bill rows together, so one leftover of A-101 in either would add a
  // second unit to the set.
  const shown = [screen.unitDetail.value, ...screen.list.rows] as { flat_no: string }[]
  expect(new Set(shown.map(({ flat_no }) => flat_no))).toEqual(new Set(['A-103']))
  expect(screen.com_status).toBe('All')
})

test("the ledger offers only the unit's own plans, and opens with one of them", async () => {
  const screen = await openScreen(ResidentDashboardController)
  screen.changeView('ledger')
  screen.chooseUnit('A-101')
  expect((await waitUntilSettled(screen)).plans.map(({ name }) => name)).toEqual(['Maintenance', 'Electricity'])

  // The second unit has only plan 2. Plan 1, which is still selected from the first unit, can't be
  // kept, so the ledger is requested for plan 1 and then for plan 2.
  demo.setReply('GET main/:society/billtypeidsbyunit', success([2]))
  screen.chooseUnit('A-103')
  await waitUntilSettled()
  expect(demo.getRequests('GET main/billing/houseStatement/:user/1/20').map(({ query }) => query.bill_type)).toEqual([
    '1',
    '2',
  ])
})

test('complaints are loaded once and then filtered; a refused list of tenants is empty, but refused documents show the reason', async () => {
  const COMPLAINTS = 'GET main/complaintByFlat/:unit/false/false'
  demo.setReply(COMPLAINTS, [{ status: 'Open' }, { status: 'Closed' }])
  demo.setReply('GET main/tenanthistory', refusal('None'))
  demo.setReply('GET document/unitDocument/:society/:unit', refusal('The store is closed'))
  const screen = await openScreen(ResidentDashboardController, { as: 'resident' })
  const reasons = []
  // Complaints are opened twice, yet one request is expected, because the second visit finds the
  // list already loaded.
  for (const view of ['complaints', 'tenants', 'documents', 'complaints'] as const) {
    screen.changeView(view)
    reasons.push((await waitUntilSettled(screen)).list.reason)
  }
  screen.getComplaintByStatus('Closed')
  expect([screen.complaints.table.rows, demo.getRequests(COMPLAINTS).length]).toEqual([[{ status: 'Closed' }], 1])
  // Positions 1 and 2 are the tenants and the documents.
  expect(reasons.slice(1, 3)).toEqual([undefined, 'The store is closed'])
})

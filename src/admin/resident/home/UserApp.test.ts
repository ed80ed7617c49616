/*
 * Tests the resident's home page: the greeting dialogs, the payment address and the refresh of
 * outstanding amounts. The demo service records the requests, and `pay` drives the payment dialog
 * for the first plan. Payments run either in a mocked separate window or in the phone's browser,
 * as the two refresh the amounts at different moments.
 */
import { success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { fakePhone } from '@/common/phone/testing/fakePhone'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, startController } from '@/common/testing/harness'
import { UserApp } from './UserApp'

const OUTSTANDING = 'GET main/getOutstandingBalance/:id'

async function pay(home: UserApp, amount: number) {
  // Not awaited, because the dialog that opens must first be answered below.
  void home.payConfirmation(home.outstanding.rows[0]!)
  // The payment module is imported on demand, so the dialog doesn't appear at once.
  await expect.poll(() => getTopmostDialogProps()?.heading).toContain('Payment against')
  await answerDialog({ amount })
}

test('a new notice and then the advertisement are shown, but only at the first visit', async () => {
  const { notices } = demo.site.society
  // A date far in the future keeps the notice new whenever the test runs.
  notices.find(({ subject }) => subject === 'Fire drill')!.created_at = '2999-01-01 00:00:00'
  notices.find(({ category }) => category === 'SCREEN')!.active = 1
  const home = await openScreen(UserApp, { as: 'resident' })
  expect(getTopmostDialogProps()).toMatchObject({ notice: { subject: 'Fire drill' } })
  await answerDialog({ allRead: false })
  expect(getTopmostDialogProps()).toMatchObject({ notices: [{ subject: 'Summer swimming classes' }] })
  await answerDialog()

  // A second controller on the same shell stands for a later visit. The `greeted` mark in
  // `appCache` outlives the first controller.
  await startController(new UserApp(home.shell))
  expect(getTopmostDialogProps()).toBeUndefined()
})

test('if the amount is 0, the balance of the chosen plan is paid', async () => {
  // The plans get different balances, so paying the wrong one would show in the address. The
  // 1234.10 of plan 1 is expected there as 1235, rounded up to a whole amount.
  demo.setReply(OUTSTANDING, ({ query }) => success({ balance: query.bill_type === '1' ? '1234.10' : '77' }))
  const open = vi.spyOn(window, 'open').mockReturnValue({} as Window)
  await pay(await openScreen(UserApp, { as: 'resident' }), 0)

  const [address, , features] = open.mock.calls[0]!
  const query = Object.fromEntries(new URL(address!, location.href).searchParams)
  expect(query).toMatchObject({ flat_no: 'A-101', amount: '1235', bill_type: '1' })
  expect(features).toContain('width=600,height=600')
})

// Only a resident's payment passes `onClosed`, so a tenant triggers no recalculation.
test.each([
  ['resident', ['1', '2']],
  ['tenant', []],
] as const)("when the phone's browser closes, a %s gets recalculated amounts for the plans %j", async (as, plans) => {
  fakePhone()
  // `open` resolves immediately and leaves the flow to continue without a real browser.
  window.phoneBridge!.browser = { open: async () => {} }
  await pay(await openScreen(UserApp, { as }), 100)
  await waitUntilSettled()

  // `cache=0` tells a recalculation from the first load of the amounts.
  const recalculations = demo.getRequests(OUTSTANDING).filter(({ query }) => query.cache === '0')
  expect(recalculations.map(({ query }) => query.bill_type)).toEqual(plans)
  // The plans are loaded once: the refresh reuses the existing rows.
  expect(demo.getRequests('GET main/getUserBillType/:society/:unit')).toHaveLength(1)
})

test('after a payment in a separate window, each return refreshes the amounts, but only for a limited time', async () => {
  // Only the timeouts are faked, and they still advance with real time, so short waits can finish.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  vi.spyOn(window, 'open').mockReturnValue({} as Window)
  const home = await openScreen(UserApp, { as: 'resident' })
  const getBalance = () => home.outstanding.rows[0]!.record?.balance
  const returnToWindow = () => waitUntilSettled(void dispatchEvent(new Event('focus')))
  await returnToWindow()
  // These are the first loads of the two plans. Before a payment, returning to the window adds no
  // request.
  expect(demo.getRequests(OUTSTANDING)).toHaveLength(2)

  const before = getBalance()
  await pay(home, 100)
  await returnToWindow()
  // The first return finds the old balance, as if the payment were still incomplete. The refresh
  // must therefore stay active for the next return.
  expect(getBalance()).toBe(before)
  demo.setReply(OUTSTANDING, success({ balance: '12' }))
  await returnToWindow()
  expect(getBalance()).toBe('12')

  // One hour exceeds the 15 minutes after which the `focus` listener is removed.
  vi.advanceTimersByTime(3_600_000)
  const { length } = demo.getRequests(OUTSTANDING)
  await returnToWindow()
  expect(demo.getRequests(OUTSTANDING)).toHaveLength(length)
})

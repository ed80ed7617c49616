/*
 * Checks the counts, the SMS balance and the reminder of ending tenancies on the service
 * dashboard, with replies set for each test. The reminder is tested by calling its popup method
 * directly and counting the requests it sends, since a request goes out only after the checks of
 * day, role and permission have passed.
 */
import { refusal } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { AdmDsbController } from './AdmDsbController'

const EXPIRY = 'GET main/tenantexpirydetail'

test("a refresh doesn't count the same users again", async () => {
  // One user has a login date, one has null and one lacks the field, so the expected counts are 1
  // and 2. Adding up across two loads would give 2 and 4.
  demo.setReply('GET main/getNonLoginUsers', [{ last_login: '2024-01-01' }, { last_login: null }, {}])
  const screen = await openScreen(AdmDsbController)
  screen.refresh()
  await waitUntilSettled()
  expect([screen.loggedinUsers, screen.nonloggedinUsers]).toEqual([1, 2])
})

test("if the SMS balance can't be loaded, the reason is shown in its place and not as a message", async () => {
  demo.setReply('GET message/v1/getcustomerconfiguration/:id', refusal('No gateway.'))
  const { notifyDetails } = await openScreen(AdmDsbController)
  expect([notifyDetails.reason, getShownMessages()]).toEqual(['No gateway.', []])
})

/**
 * The default arguments of the callers describe a person who gets the reminder. Each refused case
 * changes one of role and permission.
 */
async function openTenantExpiry(as: 'admin' | 'supervisor', permissions = ['TENMGT.C']) {
  demo.setReply('GET main/rights/all', [{ key: 'TENMGT' }])
  return (await openScreen(AdmDsbController, { as, permissions })).tenantExpiry
}

test('the reminder of ending tenancies appears again until it is switched off for the day, which ends at midnight UTC', async () => {
  const tenantExpiry = await openTenantExpiry('admin')
  // The last item is the number of requests so far, not of that step. At 23:59 it stays 2, because
  // the day was switched off at 21:00; two minutes later a new day begins and it becomes 3.
  for (const [time, answer, requests] of [
    ['2024-05-01T20:00Z', { dontShow: false }, 1],
    ['2024-05-01T21:00Z', { dontShow: true }, 2],
    ['2024-05-01T23:59Z', undefined, 2],
    ['2024-05-02T00:01Z', { dontShow: false }, 3],
  ] as const) {
    vi.setSystemTime(time)
    // The popup method waits for the dialog's answer, so both have to run together. Awaiting the
    // popup first would block the test.
    await Promise.all([tenantExpiry.showPopupForExpiryTenant(), answer && answerDialog(answer)])
    expect(demo.getRequests(EXPIRY), time).toHaveLength(requests)
  }
})

test.each([
  ['supervisor', ['TENMGT.C']],
  ['admin', ['TENMGT.R']],
] as const)('a %s with the rights %j gets no reminder', async (as, permissions) => {
  await (await openTenantExpiry(as, [...permissions])).showPopupForExpiryTenant()
  expect(demo.getRequests(EXPIRY)).toEqual([])
})

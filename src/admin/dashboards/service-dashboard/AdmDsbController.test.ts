import { refusal } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { AdmDsbController } from './AdmDsbController'

const EXPIRY = 'GET main/tenantexpirydetail'

test('the sign-in counts do not grow with a refresh', async () => {
  demo.setReply('GET main/getNonLoginUsers', [{ last_login: '2024-01-01' }, { last_login: null }, {}])
  const screen = await openScreen(AdmDsbController)
  screen.refresh()
  await waitUntilSettled()
  expect([screen.loggedinUsers, screen.nonloggedinUsers]).toEqual([1, 2])
})

test('a refused SMS balance says so in its own place', async () => {
  demo.setReply('GET message/v1/getcustomerconfiguration/:id', refusal('No gateway.'))
  const { notifyDetails } = await openScreen(AdmDsbController)
  expect([notifyDetails.reason, getShownMessages()]).toEqual(['No gateway.', []])
})

async function expiryFor(as: 'admin' | 'supervisor', permissions = ['TENMGT.C']) {
  demo.setReply('GET main/rights/all', [{ key: 'TENMGT' }])
  return (await openScreen(AdmDsbController, { as, permissions })).expiry
}

test('ending tenancies come back until they are put off, and then on the next UTC day', async () => {
  const expiry = await expiryFor('admin')
  for (const [time, answer, requests] of [
    ['2024-05-01T20:00Z', { dontShow: false }, 1],
    ['2024-05-01T21:00Z', { dontShow: true }, 2],
    ['2024-05-01T23:59Z', undefined, 2],
    ['2024-05-02T00:01Z', { dontShow: false }, 3],
  ] as const) {
    vi.setSystemTime(time)
    await Promise.all([expiry.showPopupForExpiryTenant(), answer && answerDialog(answer)])
    expect(demo.getRequests(EXPIRY), time).toHaveLength(requests)
  }
})

test.each([
  ['supervisor', ['TENMGT.C']],
  ['admin', ['TENMGT.R']],
] as const)('a %s with %j is not reminded', async (as, permissions) => {
  await (await expiryFor(as, [...permissions])).showPopupForExpiryTenant()
  expect(demo.getRequests(EXPIRY)).toEqual([])
})

import { expect, test, vi } from 'vitest'
import { readSession, SESSION_KEY } from '@/common/session/session'
import { openAddress, openedAddresses, signIn, waitOneTurn, useSettings } from '@/common/testing/harness'
import { startPage } from './startPage'

async function open(allowsGroundStaff = false) {
  openAddress('vantix/#!/site/12/pm')
  const loadApp = vi.fn(async () => {})
  startPage({ requestSettings: {}, allowsGroundStaff, loadApp })
  await waitOneTurn()
  return loadApp.mock.calls.length ? 'app' : openedAddresses[0]?.replace('http://localhost', '')
}

test('removes a stored session without permissions, and opens the sign-in page', async () => {
  localStorage.setItem(SESSION_KEY, JSON.stringify({ ...signIn('admin'), permissions: undefined }))
  expect(await open()).toBe('/login.html')
  expect(localStorage.getItem(SESSION_KEY)).toBeNull()
  expect(localStorage.getItem('redirectUrl')).toContain('vantix/#!/site/12/pm')
})

test.each([
  ['admin', false, [1], 'app'],
  ['groundstaff', true, [1], 'app'],
  ['groundstaff', false, [1], '/index.html#!/site/12/dashboard'],
  ['groundstaff', false, [12], '/ppm'],
] as const)('%s, groundstaff allowed: %s, old sites %j: opens %s', async (role, admits, OLD_SOCIETIES, where) => {
  signIn(role)
  useSettings({ OLD_SOCIETIES })
  expect(await open(admits)).toBe(where)
  expect(readSession()).toBeDefined()
})

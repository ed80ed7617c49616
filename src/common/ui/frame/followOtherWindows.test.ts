import { expect, onTestFinished, test, vi } from 'vitest'
import { SESSION_KEY, signedInUser } from '@/common/session/session'
import { stored } from '@/common/session/stored'
import { signIn } from '@/common/testing/harness'
import { followOtherWindows } from './followOtherWindows'

test.each([
  ['the same person', {}, 12],
  ['somebody else', { id: 20 }, undefined],
])('after a sign-out in another window, %s signs in, and this page sends for site %s', (_, changes, site) => {
  vi.spyOn(location, 'reload').mockImplementation(() => {})
  signIn('admin')
  const user = signedInUser()
  onTestFinished(followOtherWindows(() => {}))
  stored('ppm_site').set(12)
  dispatchEvent(new Event('blur'))

  localStorage.clear()
  dispatchEvent(new Event('storage'))
  localStorage.setItem(SESSION_KEY, JSON.stringify({ ...user, ...changes }))
  dispatchEvent(new Event('storage'))
  expect(stored('ppm_site').get()).toBe(site)
})

import { expect, onTestFinished, test, vi } from 'vitest'
import { SESSION_KEY, signedInUser } from '@/common/session/session'
import { stored } from '@/common/session/stored'
import { signIn, told } from '@/common/testing/harness'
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
  // What is typed here is still this person's, and a save must tell why it goes no further.
  expect(signedInUser()).toEqual(user)
  localStorage.setItem(SESSION_KEY, JSON.stringify({ ...user, ...changes }))
  dispatchEvent(new Event('storage'))
  expect(stored('ppm_site').get()).toBe(site)
})

test('an idle window that follows another to a new society says which one it shows', () => {
  vi.spyOn(location, 'reload').mockImplementation(() => {})
  signIn('admin')
  const user = signedInUser()
  followOtherWindows(() => {})()
  expect(told()).toEqual([])

  const end = followOtherWindows(() => {})
  localStorage.setItem(SESSION_KEY, JSON.stringify({ ...user, societyId: 14, society_name: 'Oakwood Heights' }))
  dispatchEvent(new Event('storage'))
  end()
  onTestFinished(followOtherWindows(() => {}))
  expect(told()).toEqual([expect.stringContaining('Oakwood Heights')])
})

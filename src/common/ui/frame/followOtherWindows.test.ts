import { expect, onTestFinished, test, vi } from 'vitest'
import { beginSession, SESSION_KEY, getSignedInUser } from '@/common/session/session'
import type { SiteId } from '@/common/session/sessionRecord'
import { storedValue } from '@/common/session/stored'
import { signIn, told } from '@/common/testing/harness'
import { followOtherWindows } from './followOtherWindows'

test.each([
  ['the same person', {}, 12],
  ['somebody else', { id: 20 }, undefined],
])('after a sign-out in another window, %s signs in, and this page sends for site %s', (_, changes, site) => {
  vi.spyOn(location, 'reload').mockImplementation(() => {})
  signIn('admin')
  const user = getSignedInUser()
  onTestFinished(followOtherWindows(() => {}))
  storedValue('ppm_site').set(12)
  dispatchEvent(new Event('blur'))

  localStorage.clear()
  dispatchEvent(new Event('storage'))
  // What is typed here is still this person's, and a save must tell why it goes no further.
  expect(getSignedInUser()).toEqual(user)
  localStorage.setItem(SESSION_KEY, JSON.stringify({ ...user, ...changes }))
  dispatchEvent(new Event('storage'))
  expect(storedValue('ppm_site').get()).toBe(site)
})

const OAKWOOD = { societyId: 14 as SiteId, society_name: 'Oakwood Heights' }

test.each([
  ['another society is chosen there', OAKWOOD, false, ['Oakwood Heights']],
  ['somebody else of the same society signs in there', { id: 20 }, false, []],
  ['somebody of another society signs in here', OAKWOOD, true, []],
])('after a sign-out in another window, and once %s, an idle window says: %j', (_, changes, isHere, says) => {
  vi.spyOn(location, 'reload').mockImplementation(() => {})
  signIn('admin')
  const next = { ...getSignedInUser(), ...changes }
  const end = followOtherWindows(() => {})
  localStorage.clear()
  dispatchEvent(new Event('storage'))
  end()
  if (isHere) beginSession(next)
  else localStorage.setItem(SESSION_KEY, JSON.stringify(next))
  onTestFinished(followOtherWindows(() => {}))
  expect(told()).toEqual(says.map((name) => expect.stringContaining(name)))
})

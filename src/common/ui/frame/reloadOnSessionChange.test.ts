import { expect, onTestFinished, test, vi } from 'vitest'
import { beginSession, SESSION_KEY, getSignedInUser } from '@/common/session/session'
import type { SiteId } from '@/common/session/sessionRecord'
import { createStoredValue } from '@/common/session/storedValue'
import { signIn, getShownMessages } from '@/common/testing/harness'
import { reloadOnSessionChange } from './reloadOnSessionChange'

test.each([
  ['the same person', {}, 12],
  ['somebody else', { id: 20 }, undefined],
])('after a sign-out in another window, %s signs in there, and this page then stores site %s', (_, changes, site) => {
  vi.spyOn(location, 'reload').mockImplementation(() => {})
  signIn('admin')
  const user = getSignedInUser()
  onTestFinished(reloadOnSessionChange(() => {}))
  createStoredValue('ppm_site').set(12)
  dispatchEvent(new Event('blur'))

  localStorage.clear()
  dispatchEvent(new Event('storage'))
  // The page keeps its user, because the unsaved input is still theirs, and a save must explain why it is refused.
  expect(getSignedInUser()).toEqual(user)
  localStorage.setItem(SESSION_KEY, JSON.stringify({ ...user, ...changes }))
  dispatchEvent(new Event('storage'))
  expect(createStoredValue('ppm_site').get()).toBe(site)
})

const OAKWOOD = { societyId: 14 as SiteId, society_name: 'Oakwood Heights' }

test.each([
  ['another society is chosen there', OAKWOOD, false, ['Oakwood Heights']],
  ['somebody else of the same society signs in there', { id: 20 }, false, []],
  ['somebody of another society signs in here', OAKWOOD, true, []],
])(
  'after a sign-out in another window, and after %s, this window names the new society: %j',
  (_, changes, signsInHere, toldNames) => {
    vi.spyOn(location, 'reload').mockImplementation(() => {})
    signIn('admin')
    const nextSession = { ...getSignedInUser(), ...changes }
    const stopWatching = reloadOnSessionChange(() => {})
    localStorage.clear()
    dispatchEvent(new Event('storage'))
    stopWatching()
    if (signsInHere) beginSession(nextSession)
    else localStorage.setItem(SESSION_KEY, JSON.stringify(nextSession))
    onTestFinished(reloadOnSessionChange(() => {}))
    expect(getShownMessages()).toEqual(toldNames.map((name) => expect.stringContaining(name)))
  },
)

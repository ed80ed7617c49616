import { httpError, refusal, success } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test, vi } from 'vitest'
import { readSession, updateSession } from '@/common/session/session'
import type { SiteId } from '@/common/session/sessionRecord'
import {
  demo,
  expectLogged,
  openedAddresses,
  waitUntilSettled,
  signIn,
  getShownMessages,
  waitOneTurn,
} from '@/common/testing/harness'
import { storedLinkedSites } from '../api/AuthService'
import { session } from './session'
import { signOut } from './signOut'
import { startSession } from './startSession'
import { openPage, createLinkedSites } from './testing/openPage'

const PROFILE = 'GET main/getUserProfileData'
const SITES = 'GET main/linkedsites'

function start() {
  openPage('vantix/#!/site/12/pm', createLinkedSites({ 12: true }))
  const loadSite = vi.fn()
  void startSession({ openSiteAndCheckSetUp: () => true, loadSite })
  return loadSite
}

test('refreshes the session and the linked sites, and then loads the site', async () => {
  const user = signIn('supervisor')
  updateSession({ ...user, permissions: ['PPM_LOC.R'] })
  const loadSite = await waitUntilSettled(start())
  expect(readSession()?.permissions).toEqual(user.permissions)
  expect(session.user).toEqual(readSession())
  expect(storedLinkedSites.get()?.[12]?.name).toBe('Lakeview Residency')
  expect(loadSite).toHaveBeenCalledOnce()
})

test('uses the permissions of a profile even if it is incomplete', async () => {
  const { api_token } = signIn('supervisor')
  demo.setReply(PROFILE, success({ permissions: ['COM.R'] }))
  await waitUntilSettled(start())
  expect(readSession()).toMatchObject({ api_token, permissions: ['COM.R'] })
  expect(session.user).toEqual(readSession())
})

test.each([
  ['a refusal', refusal('Expired'), true],
  ['status 401', httpError(401), true],
  ['status 500', httpError(500, refusal('Broken')), false],
  ['no network', NO_REPLY, false],
  ['an empty reply', {}, false],
  ['a success without a record', { status: 'success', data: {} }, false],
] as const)('signs out only if the session has ended: the profile request returns %s', async (_, answer, signsOut) => {
  expectLogged(/getUserProfileData/)
  signIn('supervisor')
  demo.setReply(PROFILE, answer)
  await waitUntilSettled(start())
  expect(openedAddresses).toEqual(signsOut ? ['http://localhost/login.html'] : [])
  expect([readSession(), storedLinkedSites.get(), session.user].map(Boolean)).toEqual(Array(3).fill(!signsOut))
})

test.each([NO_REPLY, { status: 'error', data: [] }] as const)(
  'keeps the stored linked sites if the new ones are unreadable',
  async (answer) => {
    expectLogged(/linkedsites/)
    signIn('supervisor')
    demo.setReply(SITES, answer)
    expect(await waitUntilSettled(start())).toHaveBeenCalledOnce()
    expect(storedLinkedSites.get()).toEqual(createLinkedSites({ 12: true }))
  },
)

test('warns a user who has no right to read locations, and loads no data of the site', async () => {
  signIn('supervisor', { permissions: ['PPM_WRK.CRUD'] })
  expect(await waitUntilSettled(start())).toHaveBeenCalledWith(false)
  expect(getShownMessages()).toEqual(['warning: You Are not authorized here!'])
})

test('a user without a society has no linked sites, and this is not an error', async () => {
  updateSession({ ...signIn('supervisor'), societyId: 0 as SiteId })
  await waitUntilSettled(start())
  expect([session.siteListState, demo.getRequests(SITES)]).toEqual(['fresh', []])
})

test('signs out without a network, and late replies do not restore the session', async () => {
  expectLogged(/logout/)
  const { api_token } = signIn('supervisor')
  const releases = [demo.holdReplies(PROFILE), demo.holdReplies(SITES)]
  demo.setReply('GET main/logout', NO_REPLY)
  const loadSite = start()
  await waitOneTurn()
  await Promise.all([signOut(), signOut()])
  releases.forEach((release) => release())
  await waitUntilSettled()

  expect(demo.getRequests('GET main/logout').map(({ query }) => query['api-token'])).toEqual([api_token])
  expect([readSession(), storedLinkedSites.get(), session.user]).toEqual([undefined, undefined, undefined])
  expect(loadSite).not.toHaveBeenCalled()
  expect(openedAddresses).toEqual(['http://localhost/login.html'])
})

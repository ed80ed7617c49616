import { refusal, success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { fakePhone } from '@/common/phone/testing/fakePhone'
import {
  demo,
  waitUntilSettled,
  getTopmostDialogProps,
  signIn,
  startController,
  useSettings,
} from '@/common/testing/harness'
import { openPage, createLinkedSites } from '@/vantix/frame/testing/openPage'
import { site } from '@/vantix/frame/siteCaches'
import { setSiteInUrl } from './siteUrl'
import { DashboardController } from './DashboardController'
import { LoginController } from './LoginController'
import './startAppServices'

const PROFILE = 'GET main/getUserProfileData'
const STATUSES = 'GET ppm/v3/status'

async function openShell(hash = '#!/site/12/dashboard', permissions?: string[]) {
  signIn('groundstaff', permissions && { permissions })
  openPage(`staff/index.html${hash}`)
  setSiteInUrl()
  const shell = await startController(new LoginController())
  const dashboard = await startController(new DashboardController(shell, ['workorder', 'complaint', 'qr']))
  return { shell, dashboard }
}

async function waitForRemainingParts() {
  await vi.dynamicImportSettled()
  await waitUntilSettled()
}

test('sends no requests until the first screen is shown, and then sends each one once', async () => {
  const { dashboard } = await openShell()
  await waitForRemainingParts()
  expect(demo.requests).toEqual([])
  expect(dashboard.canRenderTab('complaint')).toBe(false)

  dashboard.onFirstScreenShown()
  void dashboard.chooseTab('complaint')
  await waitForRemainingParts()
  const counts = [PROFILE, STATUSES, 'GET main/society/12', 'GET main/appversion'].map(
    (call) => demo.getRequests(call).length,
  )
  expect(counts).toEqual([1, 1, 1, 0])
  expect(dashboard.canRenderTab('qr')).toBe(true)
})

test('the rest of the page starts after three seconds, even if the first screen is never shown', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { shell } = await openShell()
  vi.advanceTimersByTime(3000)
  vi.useRealTimers()
  await waitForRemainingParts()
  expect(shell.isFirstScreenShown).toBe(true)
  expect(demo.getRequests(PROFILE)).toHaveLength(1)
})

test.each([
  ['', '#!/site/12/dashboard', 'workorder'],
  ['#!/site/99/dashboard?tab=qr', '#!/site/12/dashboard?tab=qr', 'qr'],
  ['#!/site/12/get-started?tab=unknown', '#!/site/12/dashboard?tab=unknown', 'workorder'],
])('the address "%s" becomes %s', async (hash, settledHash, view) => {
  const { shell, dashboard } = await openShell(hash)
  dashboard.onFirstScreenShown()
  await waitForRemainingParts()
  expect([location.hash, shell.siteId, dashboard.view]).toEqual([settledHash, 12, view])
})

test.each([
  ['the own society, even if another site has a smaller number', { 5: true, 12: true }, 12],
  ['the first linked site if the own society is not linked', { 27: true, 41: true }, 27],
  ['the first linked site if the own society is not set up', { 5: true, 12: false }, 5],
])('a technician with several sites starts in %s', async (_, linkedSites, siteId) => {
  demo.setReply('GET main/linkedsites', success(createLinkedSites(linkedSites)))
  const { shell, dashboard } = await openShell('')
  dashboard.onFirstScreenShown()
  await waitForRemainingParts()
  expect([location.hash, shell.siteId]).toEqual([`#!/site/${siteId}/dashboard`, siteId])

  // The app is opened again, and the browser has stored the sites.
  openPage('staff/index.html')
  setSiteInUrl()
  expect(location.hash).toBe(`#!/site/${siteId}/dashboard`)
})

test('a user who may not list work orders does not wait for them', async () => {
  const { dashboard } = await openShell(undefined, ['PPM_LOC.R', 'COM.R'])
  await waitForRemainingParts()
  expect([dashboard.permission_display, dashboard.permission_to_close]).toEqual([true, false])
  expect(demo.getRequests(PROFILE)).toHaveLength(1)
})

test('a site that is not set up says so, and loads no maintenance data', async () => {
  demo.setReply('GET main/linkedsites', success(createLinkedSites({ 12: false })))
  const { dashboard } = await openShell()
  dashboard.onFirstScreenShown()
  await waitForRemainingParts()
  expect(dashboard.needsOnboarding).toBe(true)
  expect(demo.getRequests(STATUSES)).toEqual([])
})

test.each([undefined, ''])(
  'the site of the user is opened and loaded even if the linked sites are refused',
  async (hash) => {
    demo.setReply('GET main/linkedsites', refusal('Not now.'))
    const { shell, dashboard } = await openShell(hash)
    dashboard.onFirstScreenShown()
    await waitForRemainingParts()
    expect([shell.siteId, site.loaded, Boolean(site.PPMSTATUS.COMPLETED)]).toEqual([12, true, true])
  },
)

test.each([
  [478, { link: 'https://store.example/app' }],
  [479, undefined],
])('build %i of the phone app is offered %j', async (APP_VERSION_CODE, prompt) => {
  fakePhone()
  useSettings({ APP_CODE: 'tech', APP_VERSION_CODE, APP_STORE_URL: 'https://store.example/app' })
  const { dashboard } = await openShell()
  dashboard.onFirstScreenShown()
  await waitForRemainingParts()
  expect(demo.getRequests('GET main/appversion')).toHaveLength(1)
  expect(getTopmostDialogProps()).toEqual(prompt)
})

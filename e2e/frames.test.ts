import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { press } from './controls'
import { openPage } from './journey'

test("a technician's tab stays open when the language changes, and signing out ends the session", async () => {
  const { page } = await openPage({ as: 'groundstaff', screen: 'phone', deployment: 'technician' })
  await page.goto('/staff/index.html')
  await press(page, 'Notifications')
  await page.getByRole('button', { name: 'Select your language' }).click()
  await page.getByRole('button', { name: /Vietnamese/ }).click()
  await page.locator('html[lang=vi]').getByText('Kitchen tap is leaking').first().waitFor()

  await page.getByRole('banner').getByRole('button').last().click()
  await page.waitForURL('**/login.html')
  expect(await page.evaluate(() => Object.keys(localStorage))).toEqual(['lang'])
})

test('signing out in one window signs out the others too', async () => {
  const { page } = await openPage({ as: 'supervisor', expectedErrors: /You have signed out/ })
  const otherTab = await page.context().newPage()
  for (const tab of [page, otherTab]) {
    await tab.goto('/vantix/')
    await tab.getByRole('button', { name: 'Profile' }).click()
  }
  await otherTab.getByRole('button', { name: 'Logout' }).click()
  await page.getByLabel('Password', { exact: true }).waitFor()
})

const UNREACHABLE = /The server can't be reached/
const NOT_LOADED = /The data could not be loaded/

test.each([
  ['the app', /assets\/app-/, NOT_LOADED],
  ['what follows the first screen', /assets\/startAppServices-/, NOT_LOADED],
  ['the list', /workorder\/filter/, UNREACHABLE],
])(
  'if %s cannot be loaded, the page says so, and continues by itself when the network is back',
  async (_, blockedAddress, reason) => {
    const { page } = await openPage({
      as: 'groundstaff',
      screen: 'phone',
      expectedErrors: /ERR_FAILED|unreachable|dynamically/,
    })
    await page.route(blockedAddress, (route) => route.abort())
    await page.goto('/staff/index.html')
    await page.getByText(reason).first().waitFor()
    await page.getByRole('button', { name: 'Try Again' }).first().waitFor()

    await page.unroute(blockedAddress)
    await page.evaluate(() => dispatchEvent(new Event('online')))
    await page.getByRole('button', { name: /Weekly check of the fire pump/ }).waitFor()
  },
)

test.each([
  ['/admin/#/payment', 'Add New Payment', 'Payment Mode'],
  ['/admin/#/income-expense', 'Trial Balance', 'From Date'],
])('on %s, a section can be opened again after its code could not be loaded', async (address, section, field) => {
  const { page } = await openPage({ as: 'admin', expectedErrors: /404|dynamically imported/ })
  const scripts = '**/assets/*.js'
  await page.goto(address)
  await page.getByRole('row').nth(1).waitFor()
  await page.route(scripts, (route) => route.fulfill({ status: 404 }))
  await press(page, section)
  await page.locator('main').getByText(NOT_LOADED).waitFor()

  await page.unroute(scripts)
  await press(page, 'Try Again')
  await press(page, section)
  await page.getByLabel(field).first().waitFor()
})

test('a lost network keeps the session, and an expired one leads to the sign-in page', async () => {
  const { page, demo } = await openPage({
    as: 'supervisor',
    expectedErrors: /getUserProfileData|ERR_EMPTY_RESPONSE|ERR_CONN/,
  })
  const restoreReply = demo.setReply('GET main/getUserProfileData', NO_REPLY)
  await page.goto('/vantix/#!/pm')
  await page.getByRole('button', { name: 'Lakeview Residency | 12' }).waitFor()
  expect(page.url()).toContain('#!/site/12/pm')

  restoreReply()
  demo.site.users.forEach((user) => (user.token = ''))
  await page.reload({ waitUntil: 'commit' })
  await page.waitForURL('**/login.html')
  await page.getByLabel('Password', { exact: true }).waitFor()
})

test('on a phone, the tab bar scrolls to the tab in the address', async () => {
  const { page } = await openPage({ as: 'admin', screen: 'phone' })
  await page.goto('/vantix/#!/site/12/setup?section=inventory-settings')
  const { x, width } = (await page.getByRole('tab', { name: 'Inventory Settings' }).boundingBox())!
  expect(x + width).toBeLessThanOrEqual(390)
})

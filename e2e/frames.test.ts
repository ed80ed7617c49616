import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { press } from './controls'
import { visit } from './journey'

test("a technician's tab outlasts a change of language, and a sign-out ends the session", async () => {
  const { page } = await visit({ as: 'groundstaff', screen: 'phone', deployment: 'technician' })
  await page.goto('/staff/index.html')
  await press(page, 'Notifications')
  await page.getByRole('button', { name: 'Select your language' }).click()
  await page.getByRole('button', { name: /Vietnamese/ }).click()
  await page.locator('html[lang=vi]').getByText('Kitchen tap is leaking').first().waitFor()

  await page.getByRole('banner').getByRole('button').last().click()
  await page.waitForURL('**/login.html')
  expect(await page.evaluate(() => Object.keys(localStorage))).toEqual(['lang'])
})

test('a sign-out in one window takes the others along', async () => {
  const { page } = await visit({ as: 'supervisor', expected: /You have signed out/ })
  const other = await page.context().newPage()
  for (const window of [page, other]) {
    await window.goto('/vantix/')
    await window.getByRole('button', { name: 'Profile' }).click()
  }
  await other.getByRole('button', { name: 'Logout' }).click()
  await page.getByLabel('Password', { exact: true }).waitFor()
})

const UNREACHABLE = /The server can't be reached/
const NOT_LOADED = /The data could not be loaded/

test.each([
  ['the app', /assets\/app-/, NOT_LOADED],
  ['what follows the first screen', /assets\/startTheRest-/, NOT_LOADED],
  ['the list', /workorder\/filter/, UNREACHABLE],
])('while the network keeps %s away, a page says so, and then it goes on by itself', async (_, missing, reason) => {
  const { page } = await visit({ as: 'groundstaff', screen: 'phone', expected: /ERR_FAILED|unreachable|dynamically/ })
  await page.route(missing, (route) => route.abort())
  await page.goto('/staff/index.html')
  await page.getByText(reason).first().waitFor()
  await page.getByRole('button', { name: 'Try Again' }).first().waitFor()

  await page.unroute(missing)
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await page.getByRole('button', { name: /Weekly check of the fire pump/ }).waitFor()
})

test.each([
  ['/admin/#/payment', 'Add New Payment', 'Payment Mode'],
  ['/admin/#/income-expense', 'Trial Balance', 'From Date'],
])('on %s, a section whose code is gone after a release can be tried again', async (address, section, field) => {
  const { page } = await visit({ as: 'admin', expected: /404|dynamically imported/ })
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
  const { page, demo } = await visit({ as: 'supervisor', expected: /getUserProfileData|ERR_EMPTY_RESPONSE|ERR_CONN/ })
  const mend = demo.setReply('GET main/getUserProfileData', NO_REPLY)
  await page.goto('/vantix/#!/pm')
  await page.getByRole('button', { name: 'Lakeview Residency | 12' }).waitFor()
  expect(page.url()).toContain('#!/site/12/pm')

  mend()
  demo.site.users.forEach((user) => (user.token = ''))
  await page.reload({ waitUntil: 'commit' })
  await page.waitForURL('**/login.html')
  await page.getByLabel('Password', { exact: true }).waitFor()
})

test('on a phone, a bar of tabs shows the one that the address names', async () => {
  const { page } = await visit({ as: 'admin', screen: 'phone' })
  await page.goto('/vantix/#!/site/12/setup?section=inventory-settings')
  const { x, width } = (await page.getByRole('tab', { name: 'Inventory Settings' }).boundingBox())!
  expect(x + width).toBeLessThanOrEqual(390)
})

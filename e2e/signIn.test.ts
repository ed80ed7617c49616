import { DEMO_OTP } from '@demo/accounts/people'
import { expect, test } from 'vitest'
import { button, press } from './controls'
import { openPage } from './journey'

test('a forgotten password is reset and used, from the keyboard', async () => {
  const { page } = await openPage({ screen: 'phone' })
  const typeAndEnter = async (selector: string, text: string) => {
    await page.locator(`${selector}:focus`).waitFor()
    // Types as slowly as a person, because Enter does nothing until the script of this form has loaded.
    await page.keyboard.type(text, { delay: 100 })
    await page.keyboard.press('Enter')
  }
  await page.goto('/login.html?identity=resident@demo.example')
  await page.getByRole('button', { name: 'Forgot password?' }).press('Enter')
  await typeAndEnter('#email-reset', '9800000004')
  await typeAndEnter('#enter-otp', DEMO_OTP)
  await page.locator('#new-password').fill('secret')
  await page.keyboard.press('Tab')
  await typeAndEnter('#conf-password', 'secret')
  await typeAndEnter('#login-again', '')

  await page.getByLabel('Password', { exact: true }).fill('secret')
  await page.keyboard.press('Enter')
  await page.waitForURL('**/user/index.html')
})

test('without a network the page says so, and signs in by OTP once it is back', async () => {
  const { page } = await openPage({ expectedErrors: /DISCONNECTED|unreachable/ })
  await page.goto('/')
  await page.getByRole('button', { name: 'OTP Login' }).click()
  await button(page, 'Send OTP').dblclick()
  expect(await page.evaluate(() => String(getSelection()))).toBe('')
  await page.locator('#identityotp').fill('member@demo.example')

  await page.context().setOffline(true)
  await press(page, 'Send OTP')
  await expect.poll(() => page.getByRole('alert').textContent()).toContain("can't be reached")

  await page.context().setOffline(false)
  await page.keyboard.press('Enter')
  await page.getByPlaceholder('Enter OTP').first().fill(DEMO_OTP)
  await page.keyboard.press('Enter')
  await page.waitForURL('**/user/index.html')
})

test('the form appears before its script has loaded, and keeps what is typed and pressed until then', async () => {
  const { page } = await openPage({ screen: 'phone' })
  let releaseFiles = () => {}
  const filesReleased = new Promise<void>((resolve) => (releaseFiles = resolve))
  await page.route(/\.(js|css)$/, (route) => filesReleased.then(() => route.continue()))
  await page.goto('/login.html?identity=other@demo.example', { waitUntil: 'commit' })

  await page.waitForFunction(() => performance.getEntriesByName('first-contentful-paint').length)
  await page.locator('#identity:focus').waitFor()
  expect(await page.locator('main').evaluate((main) => getComputedStyle(main).display)).toBe('flex')
  await page.keyboard.type('resident@demo.example')
  await page.locator('#password').fill('demo')
  await page.keyboard.press('Enter')
  releaseFiles()
  await page.waitForURL('**/user/index.html')
})

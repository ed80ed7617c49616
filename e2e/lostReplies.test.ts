// The reply to a request is lost, for example because a gateway timed out or the wireless network dropped. The service
// may have saved the data all the same.
import { httpError } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { button, pickOption, press } from './controls'
import { openPage } from './journey'

test('a voucher without a reply is sent again only after a question, and a new voucher without one', async () => {
  const { page, demo } = await openPage({ as: 'admin', expectedErrors: /504/ })
  const route = 'POST payment/v1/society/12/addmultipleentrytransaction'
  await page.clock.install()
  await page.goto('/admin/#/income-expense')
  await press(page, 'Make Journal Entry')
  await pickOption(page.getByRole('combobox', { name: 'Account 1' }), 'Current Account')
  await page.getByLabel('Debit 1').fill('100')
  await pickOption(page.getByRole('combobox', { name: 'Account 2' }), 'Bank Interest')
  await page.getByLabel('Credit 2').fill('100')
  await page.getByLabel('Narration').fill('Interest')

  const restoreReply = demo.setReply(route, (_, getDefaultReply) => (getDefaultReply(), httpError(504)))
  await press(page, 'Save')
  const notice = page.getByText(
    'There was no valid reply from the server. Check if your change was saved before you try again.',
  )
  await notice.waitFor()
  restoreReply()
  // The message stays, so that a person who looks at the screen later still sees it.
  await page.clock.fastForward(10_000)
  expect(await notice.isVisible()).toBe(true)
  const question = page.getByRole('dialog', { name: 'You already sent this' })
  await press(page, 'Save')
  await press(question, 'Cancel')
  await press(page, 'Save')
  await button(question, 'Try Again').waitFor()
  await press(question, 'Cancel')
  expect(demo.getBodies(route)).toHaveLength(1)

  await page.getByLabel('Narration').fill('Interest for May')
  await press(page, 'Save')
  await expect.poll(() => demo.getBodies(route).map(({ remarks }) => remarks)).toEqual(['Interest', 'Interest for May'])
})

test('a list that could not be reloaded says so, and reloads when the network is back', async () => {
  const { page, demo } = await openPage({ as: 'admin', expectedErrors: /ERR_EMPTY_RESPONSE|unreachable/ })
  await page.goto('/admin/#/payment')
  await page.getByRole('checkbox', { name: 'Select A' }).first().check()
  const restoreReply = demo.setReply('GET payment/v1/society/:society/getpayments', NO_REPLY)
  await page.getByRole('button', { name: 'Next' }).click()
  const notice = page.getByRole('alert').filter({ hasText: "Payments: The server can't be reached." })
  await notice.waitFor()
  await page.mouse.wheel(0, -2000)
  // Checks that nothing covers the button.
  await button(notice, 'Try Again').click({ trial: true, timeout: 5000 })
  restoreReply()
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await notice.waitFor({ state: 'detached' })
})

// A write is done, but its answer is lost, as when a gateway gives up or the wireless network drops.
import { httpError } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { button, pick, press } from './controls'
import { visit } from './journey'

test('a voucher of which no answer came is asked about before it is posted again, and the next one is not', async () => {
  const { page, demo } = await visit({ as: 'admin', expected: /504/ })
  const route = 'POST payment/v1/society/12/addmultipleentrytransaction'
  await page.clock.install()
  await page.goto('/admin/#/income-expense')
  await press(page, 'Make Journal Entry')
  await pick(page.getByRole('combobox', { name: 'Account 1' }), 'Current Account')
  await page.getByLabel('Debit 1').fill('100')
  await pick(page.getByRole('combobox', { name: 'Account 2' }), 'Bank Interest')
  await page.getByLabel('Credit 2').fill('100')
  await page.getByLabel('Narration').fill('Interest')

  const mend = demo.setReply(route, (_, usual) => (usual(), httpError(504)))
  await press(page, 'Save')
  const notice = page.getByText('There was no valid reply. Check if your change was saved before you try again.')
  await notice.waitFor()
  mend()
  // Whoever looks up later still learns of it.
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

test('a list that could not be read anew says so in view, and comes once the network is back', async () => {
  const { page, demo } = await visit({ as: 'admin', expected: /ERR_EMPTY_RESPONSE|unreachable/ })
  await page.goto('/admin/#/payment')
  await page.getByRole('checkbox', { name: 'Select A' }).first().check()
  const mend = demo.setReply('GET payment/v1/society/:society/getpayments', NO_REPLY)
  await page.getByRole('button', { name: 'Next' }).click()
  const notice = page.getByRole('alert').filter({ hasText: "Payments: The service can't be reached." })
  await notice.waitFor()
  await page.mouse.wheel(0, -2000)
  // A real press: nothing lies over it.
  await button(notice, 'Try Again').click({ trial: true, timeout: 5000 })
  mend()
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await notice.waitFor({ state: 'detached' })
})

// People who copy from paper pause before each word, so that replies arrive in the middle of an entry.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, press } from './controls'
import { openPage } from './journey'

const REPLY_DELAY_MS = 300

const typeWithPauses =
  (page: Page, pauseMs = 700) =>
  async (...texts: string[]) => {
    for (const text of texts) {
      await page.waitForTimeout(pauseMs)
      if (/^<.+>$/.test(text)) await page.keyboard.press(text.slice(1, -1))
      else await page.keyboard.type(text, { delay: 50 })
    }
  }

test('a question about a duplicate payment ignores the keys of a person who is still typing', async () => {
  const { page, demo } = await openPage({ as: 'admin', delay: REPLY_DELAY_MS })
  const type = typeWithPauses(page)
  await page.goto('/admin/#/payment')
  await press(page, 'Add New Payment')
  await page.locator('[aria-label=Unit]:focus').waitFor()
  const payment = ['A-102', '<Tab>', '<Tab>', '500', '<Tab>', '<Tab>', 'cash', '<Control+Enter>']
  await typeWithPauses(page, 0)(...payment)
  await page.locator('[aria-label=Unit]:focus').waitFor()
  await typeWithPauses(page, 0)(...payment)
  const question = page.getByRole('dialog', { name: 'Warning' })
  await question.waitFor()
  await type('B-104', '<Tab>', '<Enter>')
  const requestBodies = demo.getBodies('POST payment/v1/society/:society/addpayment')
  expect(requestBodies.map(({ allow_duplicate }) => allow_duplicate)).toEqual([false, false])
  // When the person has stopped typing, the dialog takes the focus and accepts keys.
  await button(question, 'Cancel').and(page.locator(':focus')).waitFor()
  await type('<Enter>')
  await question.waitFor({ state: 'detached' })
})

test('after a new warehouse is saved, typing without an open form changes nothing', async () => {
  const { page, demo } = await openPage({ as: 'admin', delay: REPLY_DELAY_MS })
  const type = typeWithPauses(page)
  await page.goto('/stock/#!/setup/warehouse')
  await press(page, 'New Warehouse')
  await page.locator('dialog input:focus').waitFor()
  const releaseReply = demo.holdReplies('POST ppm/v3/warehouse')
  // The second Enter comes too early to open the next form.
  await type('Roof store', '<Control+Enter>', '<Enter>')
  releaseReply()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await type('Yard', '<Tab>', 'Gate 2', '<Tab>', '<Enter>')
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('Tab moves to the rate field, which is enabled only when a charge has been chosen', async () => {
  const { page, demo } = await openPage({ as: 'admin', delay: REPLY_DELAY_MS })
  await page.goto('/admin/#/custom-charge')
  await press(page, 'Add')
  await page.locator('dialog input:focus').waitFor()
  await typeWithPauses(page)('A-102', '<Tab>', 'Water', '<Tab>', '123', '<Control+Enter>')
  await expect.poll(() => demo.getBodies('POST main/usercustomcharge')).toHaveLength(1)
  expect(JSON.parse(demo.getBodies('POST main/usercustomcharge')[0]!.charge)).toMatchObject({ charge: 123 })
})

test('amounts that are typed stay when the charges of the last bill are filled in', async () => {
  const { page } = await openPage({ as: 'admin', delay: REPLY_DELAY_MS })
  await page.goto('/admin/#/payment')
  await press(page, 'Add New Payment')
  await page.locator('[aria-label=Unit]:focus').waitFor()
  await typeWithPauses(page)('A-103', '<Tab>')
  await page.getByLabel('Adjust Payment Item Wise').check()
  const amountFields = page
    .getByRole('table', { name: 'Adjust Payment Item Wise' })
    .getByRole('spinbutton', { name: /Amount$/ })
  const bill = page.waitForResponse(/\/bill\/\d+/)
  await press(page, 'Sync from last bill')
  await amountFields.nth(1).fill('70')
  await amountFields.first().focus()
  await (await bill).finished()
  await expect.poll(() => amountFields.first().inputValue()).not.toBe('')
  await typeWithPauses(page)('500')
  expect([await amountFields.first().inputValue(), await amountFields.nth(1).inputValue()]).toEqual(['500', '70'])
})

test('the employee picker stays open until the chosen employee has loaded', async () => {
  const { page, demo } = await openPage({ as: 'admin', delay: REPLY_DELAY_MS })
  await page.goto('/vantix/#!/site/12/work-order')
  await press(page, 'Add WO')
  await page.locator('dialog').getByLabel('Name').fill('Seal the pump')
  await press(page.getByRole('dialog'), /Assigned|Pick Employee/)
  const releaseReply = demo.holdReplies('GET ppm/v3/employee')
  await press(page.getByRole('dialog', { name: 'Pick Employee' }), /Ravi Kumar/)
  // A click outside the picker must not close it before the employee has loaded.
  await page.mouse.click(5, 5)
  await page.waitForTimeout(500)
  expect(await page.getByRole('dialog', { name: 'Pick Employee' }).isVisible()).toBe(true)
  releaseReply()
  await page.getByRole('dialog', { name: 'Pick Employee' }).waitFor({ state: 'detached' })
  await page.getByRole('dialog').getByText('Ravi Kumar').waitFor()
})

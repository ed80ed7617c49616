// What is typed from paper, with a rest before each word and each key. Answers then come in the middle of things.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, press } from './controls'
import { visit } from './journey'

const DELAY = 300

const typing =
  (page: Page, rest = 700) =>
  async (...texts: string[]) => {
    for (const text of texts) {
      await page.waitForTimeout(rest)
      if (/^<.+>$/.test(text)) await page.keyboard.press(text.slice(1, -1))
      else await page.keyboard.type(text, { delay: 50 })
    }
  }

test('a payment that exists already is asked about, and whoever types on has not answered', async () => {
  const { page, demo } = await visit({ as: 'admin', delay: DELAY })
  const type = typing(page)
  await page.goto('/admin/#/payment')
  await press(page, 'Add New Payment')
  await page.locator('[aria-label=Unit]:focus').waitFor()
  const payment = ['A-102', '<Tab>', '<Tab>', '500', '<Tab>', '<Tab>', 'cash', '<Control+Enter>']
  await typing(page, 0)(...payment)
  await page.locator('[aria-label=Unit]:focus').waitFor()
  await typing(page, 0)(...payment)
  const question = page.getByRole('dialog', { name: 'Warning' })
  await question.waitFor()
  await type('B-104', '<Tab>', '<Enter>')
  const tries = demo.getBodies('POST payment/v1/society/:society/addpayment')
  expect(tries.map(({ allow_duplicate }) => allow_duplicate)).toEqual([false, false])
  // Once it is read, a key answers it.
  await button(question, 'Cancel').and(page.locator(':focus')).waitFor()
  await type('<Enter>')
  await question.waitFor({ state: 'detached' })
})

test('a new warehouse that is typed into nothing changes no other', async () => {
  const { page, demo } = await visit({ as: 'admin', delay: DELAY })
  const type = typing(page)
  await page.goto('/stock/#!/setup/warehouse')
  await press(page, 'New Warehouse')
  await page.locator('dialog input:focus').waitFor()
  const store = demo.holdReplies('POST ppm/v3/warehouse')
  // The second Enter comes too early to open the next form.
  await type('Roof store', '<Control+Enter>', '<Enter>')
  store()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await type('Yard', '<Tab>', 'Gate 2', '<Tab>', '<Enter>')
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('Tab stops at the rate that the charge before it unlocks', async () => {
  const { page, demo } = await visit({ as: 'admin', delay: DELAY })
  await page.goto('/admin/#/custom-charge')
  await press(page, 'Add')
  await page.locator('dialog input:focus').waitFor()
  await typing(page)('A-102', '<Tab>', 'Water', '<Tab>', '123', '<Control+Enter>')
  await expect.poll(() => demo.getBodies('POST main/usercustomcharge')).toHaveLength(1)
  expect(JSON.parse(demo.getBodies('POST main/usercustomcharge')[0]!.charge)).toMatchObject({ charge: 123 })
})

test('what is typed over charges stays when the last bill fills them in', async () => {
  const { page } = await visit({ as: 'admin', delay: DELAY })
  await page.goto('/admin/#/payment')
  await press(page, 'Add New Payment')
  await page.locator('[aria-label=Unit]:focus').waitFor()
  await typing(page)('A-103', '<Tab>')
  await page.getByLabel('Adjust Payment Item Wise').check()
  const cells = page
    .getByRole('table', { name: 'Adjust Payment Item Wise' })
    .getByRole('spinbutton', { name: /Amount$/ })
  const bill = page.waitForResponse(/\/bill\/\d+/)
  await press(page, 'Sync from last bill')
  await cells.nth(1).fill('70')
  await cells.first().focus()
  await (await bill).finished()
  await expect.poll(() => cells.first().inputValue()).not.toBe('')
  await typing(page)('500')
  expect([await cells.first().inputValue(), await cells.nth(1).inputValue()]).toEqual(['500', '70'])
})

test('a picker closes only once a save would store the person who was picked', async () => {
  const { page, demo } = await visit({ as: 'admin', delay: DELAY })
  await page.goto('/vantix/#!/site/12/work-order')
  await press(page, 'Add WO')
  await page.locator('dialog').getByLabel('Name').fill('Seal the pump')
  await press(page.getByRole('dialog'), /Assigned|Pick Employee/)
  const look = demo.holdReplies('GET ppm/v3/employee')
  await press(page.getByRole('dialog', { name: 'Pick Employee' }), /Ravi Kumar/)
  // A press beside it is meant for what comes next.
  await page.mouse.click(5, 5)
  await page.waitForTimeout(500)
  expect(await page.getByRole('dialog', { name: 'Pick Employee' }).isVisible()).toBe(true)
  look()
  await page.getByRole('dialog', { name: 'Pick Employee' }).waitFor({ state: 'detached' })
  await page.getByRole('dialog').getByText('Ravi Kumar').waitFor()
})

import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { press } from './controls'
import { visit } from './journey'

const typing =
  (page: Page) =>
  async (...texts: string[]) => {
    for (const text of texts) {
      await page.keyboard.type(text)
      await page.keyboard.press('Enter')
    }
  }

test('Enter leads through all charges of a payment before it books, also when it is held down', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const route = 'POST payment/v1/society/:society/addpayment'
  const enter = typing(page)

  await page.goto('/admin/#/dashboard')
  await page.getByRole('tab', { name: 'Operations' }).click()
  await press(page, 'Collections')
  const unit = page.getByRole('combobox', { name: 'Unit' })
  await unit.click()
  await enter('A-103')
  await page.getByLabel('Adjust Payment Item Wise').check()
  await page.getByRole('table', { name: 'Adjust Payment Item Wise' }).getByRole('spinbutton').first().waitFor()
  await page.getByRole('combobox', { name: 'Payment Mode' }).focus()
  // Past the date and the account; then two charges with their taxes.
  await enter('CASH', '', '', 'For March', '1200', '18', '300')
  for (let press = 0; press < 20; press++) await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  expect(demo.getRequests(route)).toEqual([])

  const store = demo.holdReplies(route)
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => demo.getBodies(route)).toMatchObject([{ amount: 1500, tax: 18, mode: 'CASH' }])
  // Begun before the service has answered.
  await unit.click({ force: true })
  await page.keyboard.type('B-11')
  await page.keyboard.press('Backspace')
  await enter('04', '', '250', '', '')
  await page.keyboard.type('ca')
  store()
  await expect.poll(() => page.getByRole('spinbutton', { name: 'Amount' }).inputValue()).toBe('250')
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => demo.getBodies(route)[1]).toMatchObject({ flat_no: 'B-104', amount: 250, mode: 'CASH' })

  // The same again is asked about, and whoever types on has not answered.
  await page.locator('[aria-label=Unit]:focus').waitFor()
  const ask = demo.holdReplies(route)
  await enter('B-104', '', '250', '', '')
  await page.keyboard.type('ca')
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => demo.getRequests(route)).toHaveLength(3)
  await page.keyboard.type('C-1')
  ask()
  const question = page.getByRole('dialog', { name: 'Warning' })
  await question.waitFor()
  await enter('01')
  expect(await question.isVisible()).toBe(true)
})

test('goods are received line by line, and no quantity ends up as an item', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const enter = typing(page)
  await page.goto('/stock/#!/stock/receive')
  await page.getByRole('button', { name: 'Item', exact: true }).waitFor()
  await page.getByRole('combobox', { name: /^Item/ }).click()
  await page.getByRole('option', { name: 'LED tube 20 W' }).waitFor()
  await enter('LED', '6', 'Breaker', '12', 'LED')
  await page.getByText('LED tube 20 W is already added.').waitFor()
  await press(page, 'OK')
  // From an empty line, Enter leads to no button that saves.
  await enter('valve', '3', '', '')
  await page.keyboard.press('Control+Enter')
  // What isn't on the list has kept its line, and is asked for.
  await page.getByRole('combobox', { name: /^Item/ }).and(page.locator(':focus:invalid')).waitFor()
  await enter('MCB 6')

  // Back at the first line, only the quantities are passed through.
  await page.getByRole('spinbutton', { name: 'Quantity' }).first().focus()
  await enter('7', '13', '4', '')
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => demo.getBodies('POST ppm/v3/stock/receive')).toHaveLength(1)
  expect(demo.getBodies('POST ppm/v3/stock/receive')).toMatchObject([
    { line_items: [{ Name: 'LED tube 20 W', Quantity: 7 }, { Name: 'MCB 6 A', Quantity: 13 }, { Quantity: 4 }] },
  ])
})

test('an asset asks on the way where it stands, and a work order who is to do it', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const enter = typing(page)
  await page.goto('/vantix/#!/site/12/asset')
  await press(page, 'Add Asset')
  await page.locator('dialog input:focus').waitFor()
  await enter('Lobby lamp')
  await page
    .getByRole('dialog', { name: 'Pick Location' })
    .getByRole('button', { name: /Tower A/ })
    .press('Enter')
  await page.locator('[aria-label=Category]:focus').waitFor()
  await page.keyboard.press('Control+Enter')
  await page.getByText('Asset added.').waitFor()

  // Its fields are still on their way.
  const answer = demo.holdReplies('GET form/v2/society/:site/form/type/all')
  await page.goto('/vantix/#!/site/12/work-order')
  await page.reload()
  await press(page, 'Add WO')
  await page.getByRole('tab', { name: 'Manual' }).waitFor()
  await enter('Seal the pump')
  answer()
  await expect.poll(() => page.locator('dialog').getByLabel('Name').inputValue()).toBe('Seal the pump')
  await page.getByLabel('Priority').focus()
  await enter('')
  const people = page.getByRole('dialog', { name: 'Pick Employee' })
  await people.getByRole('button', { name: /Ravi Kumar/ }).press('Enter')
  // With him chosen, the next question is for what.
  await page.getByRole('dialog', { name: 'Pick Asset' }).waitFor()
})

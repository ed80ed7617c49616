import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { press } from './controls'
import { openPage } from './journey'

const typeWithEnter =
  (page: Page) =>
  async (...texts: string[]) => {
    for (const text of texts) {
      await page.keyboard.type(text)
      await page.keyboard.press('Enter')
    }
  }

test('Enter moves through all charges of a payment without saving it, even when the key is held down', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const route = 'POST payment/v1/society/:society/addpayment'
  const typeAndEnter = typeWithEnter(page)

  await page.goto('/admin/#/dashboard')
  await page.getByRole('tab', { name: 'Operations' }).click()
  await press(page, 'Collections')
  const unit = page.getByRole('combobox', { name: 'Unit' })
  await unit.click()
  await typeAndEnter('A-103')
  await page.getByLabel('Adjust Payment Item Wise').check()
  await page.getByRole('table', { name: 'Adjust Payment Item Wise' }).getByRole('spinbutton').first().waitFor()
  await page.getByRole('combobox', { name: 'Payment Mode' }).focus()
  // The empty texts skip the date and the account. The numbers are a charge, its tax, and a second charge.
  await typeAndEnter('CASH', '', '', 'For March', '1200', '18', '300')
  for (let count = 0; count < 20; count++) await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  expect(demo.getRequests(route)).toEqual([])

  const releaseReply = demo.holdReplies(route)
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => demo.getBodies(route)).toMatchObject([{ amount: 1500, tax: 18, mode: 'CASH' }])
  // The person begins the next payment before the reply arrives.
  await unit.click({ force: true })
  await page.keyboard.type('B-11')
  await page.keyboard.press('Backspace')
  await typeAndEnter('04', '', '250', '', '')
  await page.keyboard.type('ca')
  releaseReply()
  await expect.poll(() => page.getByRole('spinbutton', { name: 'Amount' }).inputValue()).toBe('250')
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => demo.getBodies(route)[1]).toMatchObject({ flat_no: 'B-104', amount: 250, mode: 'CASH' })

  // A second payment that is the same leads to a question. Keys that the person is still typing must not answer it.
  await page.locator('[aria-label=Unit]:focus').waitFor()
  const releaseThirdReply = demo.holdReplies(route)
  await typeAndEnter('B-104', '', '250', '', '')
  await page.keyboard.type('ca')
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => demo.getRequests(route)).toHaveLength(3)
  await page.keyboard.type('C-1')
  releaseThirdReply()
  const question = page.getByRole('dialog', { name: 'Warning' })
  await question.waitFor()
  await typeAndEnter('01')
  expect(await question.isVisible()).toBe(true)
})

test('a delivery is entered line by line with Enter, and no quantity is taken for an item', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const typeAndEnter = typeWithEnter(page)
  await page.goto('/stock/#!/stock/receive')
  await page.getByRole('button', { name: 'Item', exact: true }).waitFor()
  await page.getByRole('combobox', { name: /^Item/ }).click()
  await page.getByRole('option', { name: 'LED tube 20 W' }).waitFor()
  await typeAndEnter('LED', '6', 'Breaker', '12', 'LED')
  await page.getByText('LED tube 20 W is already added.').waitFor()
  await press(page, 'OK')
  // In an empty line, Enter does not move on to the button that saves.
  await typeAndEnter('valve', '3', '', '')
  await page.keyboard.press('Control+Enter')
  // No item matches "Breaker", so that line has stayed and must be corrected.
  await page.getByRole('combobox', { name: /^Item/ }).and(page.locator(':focus:invalid')).waitFor()
  await typeAndEnter('MCB 6')

  // When the person goes back to the first line, Enter moves only through the quantities.
  await page.getByRole('spinbutton', { name: 'Quantity' }).first().focus()
  await typeAndEnter('7', '13', '4', '')
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => demo.getBodies('POST ppm/v3/stock/receive')).toHaveLength(1)
  expect(demo.getBodies('POST ppm/v3/stock/receive')).toMatchObject([
    { line_items: [{ Name: 'LED tube 20 W', Quantity: 7 }, { Name: 'MCB 6 A', Quantity: 13 }, { Quantity: 4 }] },
  ])
})

test('Enter opens the location picker in the form of an asset, and the employee picker in that of a work order', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const typeAndEnter = typeWithEnter(page)
  await page.goto('/vantix/#!/site/12/asset')
  await press(page, 'Add Asset')
  await page.locator('dialog input:focus').waitFor()
  await typeAndEnter('Lobby lamp')
  await page
    .getByRole('dialog', { name: 'Pick Location' })
    .getByRole('button', { name: /Tower A/ })
    .press('Enter')
  await page.locator('[aria-label=Category]:focus').waitFor()
  await page.keyboard.press('Control+Enter')
  await page.getByText('Asset added.').waitFor()

  // The fields of the form have not loaded yet.
  const releaseReply = demo.holdReplies('GET form/v2/society/:site/form/type/all')
  await page.goto('/vantix/#!/site/12/work-order')
  await page.reload()
  await press(page, 'Add WO')
  await page.getByRole('tab', { name: 'Manual' }).waitFor()
  await typeAndEnter('Seal the pump')
  releaseReply()
  await expect.poll(() => page.locator('dialog').getByLabel('Name').inputValue()).toBe('Seal the pump')
  await page.getByLabel('Priority').focus()
  await typeAndEnter('')
  const employeePicker = page.getByRole('dialog', { name: 'Pick Employee' })
  await employeePicker.getByRole('button', { name: /Ravi Kumar/ }).press('Enter')
  // After the employee is chosen, the picker for the asset opens.
  await page.getByRole('dialog', { name: 'Pick Asset' }).waitFor()
})

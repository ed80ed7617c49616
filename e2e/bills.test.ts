import { expect, test } from 'vitest'
import { button, press, told } from './controls'
import { visit } from './journey'

test("an administrator previews, generates and prints a tower's bills, and the resident sees the same total", async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const sheets = page.locator('.bill-sheet')
  const firstTotal = () => sheets.first().locator('.due strong').innerText()
  const summary = async () => /Bills: .*/.exec(await page.getByText('Bills: ').innerText())![0]

  await page.goto('/admin/#/bill')
  await press(page, 'Generate Bills')
  await page.getByRole('combobox', { name: 'Bill Plan' }).selectOption('Maintenance')
  await page.getByRole('combobox', { name: 'Billing cycle' }).click()
  await page.getByRole('listbox').getByRole('option').last().click()
  await page.getByRole('combobox', { name: 'Tower' }).click()
  await page.getByRole('option', { name: 'D', exact: true }).click()
  await press(page, 'Preview')
  // 850 sq ft at 3.25 with 18 %, water with 5 %, and the sinking fund.
  expect(await firstTotal()).toBe('₹4,046.26')
  await sheets.first().getByText('Rupees Four Thousand Forty Six And Twenty Six Paise Only').waitFor()
  const previewed = await summary()

  await press(page, 'Generate Bills')
  await told(page, 'Bills generated', page.getByRole('dialog').getByRole('button', { name: 'OK' }).click())
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await press(page, 'Go Back')
  await press(page, 'Print Bills')
  await press(page, 'Show')
  expect([await firstTotal(), await summary()]).toEqual(['₹4,046.26', previewed])
  await sheets.last().getByText('LKV/').waitFor()
  const paper = (await page.pdf({ preferCSSPageSize: true })).toString('latin1')
  expect(paper.match(/MediaBox \[0 0 59\d[.\d]* 84\d/g)).toHaveLength(await sheets.count())
  expect(paper.match(/MediaBox/g), 'pages of any size').toHaveLength(await sheets.count())

  const owner = demo.site.users.find(({ flat_no }) => flat_no === 'D-101')!
  const { page: phone } = await visit({ as: owner.id, screen: 'phone', demo })
  await phone.goto('/admin/#/resident/bill')
  await phone.locator('.record').first().getByText('4,046.26').click()
  expect(await phone.locator('.bill-sheet .due strong').innerText()).toBe('₹4,046.26')
  expect((await phone.pdf({ preferCSSPageSize: true })).toString('latin1').match(/MediaBox/g)).toHaveLength(1)
})

test('a manual bill whose first save is refused loses nothing', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const lastButton = (name: string) => button(page, name).last()
  const choose = async (name: string, option?: string) => {
    await page.getByRole('combobox', { name }).click()
    await page.getByRole('listbox').getByRole('option', { name: option }).last().click()
  }
  const generate = async () => {
    await lastButton('Generate').click()
    await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  }

  await page.goto('/admin/#/bill')
  await lastButton('More Options').click()
  await lastButton('Generate Manual Bill').click()
  const dates = demo.holdReplies('GET main/getBillingCycle/:cycle')
  await choose('Billing cycle')
  // The cycle's dates arrive in the middle of one that is typed.
  await page.getByLabel('Bill Start Date').focus()
  await page.keyboard.type('05')
  dates()
  await expect.poll(() => lastButton('Generate').isEnabled()).toBe(true)
  await page.keyboard.type('122026')
  expect(await page.getByLabel('Bill Start Date').inputValue()).toBe('2026-05-12')
  await choose('Unit No', 'C-402')
  await expect.poll(() => page.getByLabel('GSTIN No').inputValue()).toMatch(/^29/)
  await page.getByLabel('Customer Name').fill('Corner Bakery')
  await choose('Select Charge', 'Extra Parking')
  await page.keyboard.press('Escape')
  await page.getByLabel('Display Name').fill('Delivery van')
  await page.getByRole('spinbutton', { name: 'Amount' }).fill('333.33')

  const accept = demo.setReply('POST main/saveManualBill', { status: 'error', data: ['The period is closed.'] })
  await generate()
  await page.getByRole('dialog').getByText('The period is closed.').waitFor()
  await page.keyboard.press('Escape')
  accept()
  await generate()

  const sheet = page.locator('.bill-sheet')
  await sheet.getByText('Corner Bakery').waitFor()
  // The customer is in another state, so the 18 % are all IGST.
  expect(await sheet.getByRole('row', { name: 'Delivery van' }).innerText()).toMatch(
    /333\.33\s+0\.00\s+0\.00\s+60\.00\s+393\.33/,
  )
  const [refused, saved] = demo.getRequests('POST main/saveManualBill')
  expect(saved!.body).toEqual(refused!.body)
})

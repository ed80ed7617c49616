import { expect, test } from 'vitest'
import { button, expectMessage, press } from './controls'
import { openPage } from './journey'

test("an administrator previews, generates and prints a tower's bills, and the resident sees the same total", async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const billSheets = page.locator('.bill-sheet')
  const readFirstTotal = () => billSheets.first().locator('.due strong').innerText()
  const readSummary = async () => /Bills: .*/.exec(await page.getByText('Bills: ').innerText())![0]

  await page.goto('/admin/#/bill')
  await press(page, 'Generate Bills')
  await page.getByRole('combobox', { name: 'Bill Plan' }).selectOption('Maintenance')
  await page.getByRole('combobox', { name: 'Billing cycle' }).click()
  await page.getByRole('listbox').getByRole('option').last().click()
  await page.getByRole('combobox', { name: 'Tower' }).click()
  await page.getByRole('option', { name: 'D', exact: true }).click()
  await press(page, 'Preview')
  // 850 sq ft at 3.25 plus 18 % tax, water plus 5 % tax, and the sinking fund.
  expect(await readFirstTotal()).toBe('₹4,046.26')
  await billSheets.first().getByText('Rupees Four Thousand Forty Six And Twenty Six Paise Only').waitFor()
  const previewSummary = await readSummary()

  await press(page, 'Generate Bills')
  await expectMessage(page, 'Bills generated', page.getByRole('dialog').getByRole('button', { name: 'OK' }).click())
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await press(page, 'Go Back')
  await press(page, 'Print Bills')
  await press(page, 'Show')
  expect([await readFirstTotal(), await readSummary()]).toEqual(['₹4,046.26', previewSummary])
  await billSheets.last().getByText('LKV/').waitFor()
  const pdf = (await page.pdf({ preferCSSPageSize: true })).toString('latin1')
  expect(pdf.match(/MediaBox \[0 0 59\d[.\d]* 84\d/g)).toHaveLength(await billSheets.count())
  expect(pdf.match(/MediaBox/g), 'pages of any size').toHaveLength(await billSheets.count())

  const owner = demo.site.users.find(({ flat_no }) => flat_no === 'D-101')!
  const { page: phone } = await openPage({ as: owner.id, screen: 'phone', demo })
  await phone.goto('/admin/#/resident/bill')
  await phone.locator('.record').first().getByText('4,046.26').click()
  expect(await phone.locator('.bill-sheet .due strong').innerText()).toBe('₹4,046.26')
  expect((await phone.pdf({ preferCSSPageSize: true })).toString('latin1').match(/MediaBox/g)).toHaveLength(1)
})

test('a manual bill whose first save is refused loses nothing', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const getLastButton = (name: string) => button(page, name).last()
  const chooseOption = async (name: string, option?: string) => {
    await page.getByRole('combobox', { name }).click()
    await page.getByRole('listbox').getByRole('option', { name: option }).last().click()
  }
  const generateBill = async () => {
    await getLastButton('Generate').click()
    await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  }

  await page.goto('/admin/#/bill')
  await getLastButton('More Options').click()
  await getLastButton('Generate Manual Bill').click()
  const releaseReply = demo.holdReplies('GET main/getBillingCycle/:cycle')
  await chooseOption('Billing cycle')
  // The dates of the billing cycle arrive while the person is typing one.
  await page.getByLabel('Bill Start Date').focus()
  await page.keyboard.type('05')
  releaseReply()
  await expect.poll(() => getLastButton('Generate').isEnabled()).toBe(true)
  await page.keyboard.type('122026')
  expect(await page.getByLabel('Bill Start Date').inputValue()).toBe('2026-05-12')
  await chooseOption('Unit No', 'C-402')
  await expect.poll(() => page.getByLabel('GSTIN No').inputValue()).toMatch(/^29/)
  await page.getByLabel('Customer Name').fill('Corner Bakery')
  await chooseOption('Select Charge', 'Extra Parking')
  await page.keyboard.press('Escape')
  await page.getByLabel('Display Name').fill('Delivery van')
  await page.getByRole('spinbutton', { name: 'Amount' }).fill('333.33')

  const restoreReply = demo.setReply('POST main/saveManualBill', { status: 'error', data: ['The period is closed.'] })
  await generateBill()
  await page.getByRole('dialog').getByText('The period is closed.').waitFor()
  await page.keyboard.press('Escape')
  restoreReply()
  await generateBill()

  const billSheet = page.locator('.bill-sheet')
  await billSheet.getByText('Corner Bakery').waitFor()
  // The customer is in another state, so the 18 % are all IGST.
  expect(await billSheet.getByRole('row', { name: 'Delivery van' }).innerText()).toMatch(
    /333\.33\s+0\.00\s+0\.00\s+60\.00\s+393\.33/,
  )
  const [refusedRequest, savedRequest] = demo.getRequests('POST main/saveManualBill')
  expect(savedRequest!.body).toEqual(refusedRequest!.body)
})

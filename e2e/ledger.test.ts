import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { formatMoney, sumAmounts } from '@/common/format/money'
import { button, pickOption, press } from './controls'
import { openPage } from './journey'

const getCombobox = (page: Page, name: string) => page.getByRole('combobox', { name, exact: true })

async function readTotals(page: Page) {
  const cells = page.locator('tfoot .numeric:not(.blank)')
  await cells.first().waitFor()
  return cells.allInnerTexts()
}

test('a voucher is posted once it balances, and the statement and the trial balance follow', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const interestRow = page.getByRole('row', { name: /Bank Interest/ })

  await page.goto('/admin/#/income-expense')
  await press(page, 'Trial Balance')
  await page.getByRole('row', { name: /Hall Rent/ }).waitFor()
  expect(await interestRow.count()).toBe(0)

  await press(page, 'Make Journal Entry')
  await pickOption(getCombobox(page, 'Account 1'), 'Current Account')
  await page.getByLabel('Debit 1').fill('1250.30')
  await pickOption(getCombobox(page, 'Account 2'), 'Bank Interest')
  await page.getByLabel('Credit 2').fill('1250.10')
  await page.getByLabel('Narration').fill('Interest for the quarter')
  await press(page, 'Save')
  await page.getByText('Total Debit and Total Credit must be equal !').waitFor()

  // The entries stay when the person opens another section. Leaving the screen from there asks before it discards them.
  await press(page, 'Statement')
  await button(page, 'Search').waitFor()
  await page.evaluate(() => (location.hash = '#/tally'))
  await press(page, 'Keep Editing')
  await press(page, 'Make Journal Entry')

  await pickOption(getCombobox(page, 'Account 3'), 'Bank Interest')
  await page.getByLabel('Credit 3').fill('0.20')
  const route = 'POST payment/v1/society/12/addmultipleentrytransaction'
  const releaseReply = demo.holdReplies(route)
  await press(page, 'Save')
  await expect.poll(() => demo.getBodies(route)).toMatchObject([{ total_amount: 1250.3 }])
  // The person begins to type the next date while this voucher is still being saved. The rest of the digits must not
  // become a wrong date.
  await page.keyboard.type('1')
  releaseReply()
  await page.getByText('The previous entry was still being saved while you were typing.').waitFor()
  await page.keyboard.type('2282026')
  await press(page, 'OK')
  await page.getByText('Your previous voucher was saved.').waitFor()
  await page.locator('[type=date]:focus').waitFor()
  expect(await page.getByLabel('Transaction Date').inputValue()).toBe('')

  await press(page, 'Statement')
  await press(page, 'Non Resident Income')
  await pickOption(getCombobox(page, 'Account or group'), 'Bank Interest')
  await press(page, 'Search')
  await page.getByText('1,250.30 CR').waitFor()

  await press(page, 'Trial Balance')
  await interestRow.getByText('1,250.30').first().waitFor()
  const [debit, credit, closingDebit, closingCredit] = await readTotals(page)
  expect(debit).toMatch(/\d\.\d\d$/)
  expect([debit, closingDebit]).toEqual([credit, closingCredit])
})

test('an expense with GST is posted in three debits, and the trial balance agrees', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  await page.goto('/admin/#/income-expense')
  await press(page, 'Trial Balance')
  const [debitBefore] = await readTotals(page)

  await press(page, 'Expenses')
  await press(page, 'Add')
  // An attached file alone counts as an unsaved change.
  await page
    .locator('[type=file]')
    .first()
    .setInputFiles({ name: 'lamps.pdf', mimeType: '', buffer: Buffer.from('x') })
  await button(page, /^Remove/).waitFor()
  await page.keyboard.press('Escape')
  await press(page, 'Keep Editing')
  await pickOption(getCombobox(page, 'Expense Account'), 'Repairs')
  await pickOption(getCombobox(page, 'Paid From'), 'Current Account')
  await page.getByRole('spinbutton', { name: 'Amount' }).fill('1180.30')
  // Scrolling on over the field must not change its amount.
  await page.getByRole('spinbutton', { name: 'Amount' }).hover()
  await page.mouse.wheel(0, 100)
  await page.getByLabel('Paid To').fill('Bright Lamps')
  await page.getByLabel('GST applies').check()
  for (const tax of ['CGST', 'SGST']) await page.getByLabel(tax, { exact: true }).fill('90.10')
  await pickOption(getCombobox(page, 'CGST Account'), 'CGST')
  await press(page, 'Save')
  await page.getByText('GST Details with Amount and Account needs to be filled if selected').waitFor()
  await pickOption(getCombobox(page, 'SGST Account'), 'SGST')
  await press(page, 'Save')
  await page.getByRole('row', { name: /1,180.30 Bright Lamps SGST/ }).waitFor()
  const debits = [
    { id: 5002, amount: 1000.1 },
    { id: 2302, amount: 90.1 },
    { id: 2301, amount: 90.1 },
  ]
  expect(demo.getRequests('POST payment/v1/society/12/addmultipleentrytransaction')).toMatchObject([
    { body: { debits, documents: { invoices: [expect.stringContaining('lamps.pdf')] } } },
  ])

  await press(page, 'Trial Balance')
  const expectedTotal = formatMoney(sumAmounts([debitBefore!.replaceAll(',', ''), 1180.3]))
  await expect.poll(async () => (await readTotals(page)).slice(0, 2)).toEqual([expectedTotal, expectedTotal])
})

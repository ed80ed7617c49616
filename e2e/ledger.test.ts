import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { formatMoney, sumAmounts } from '@/common/format/money'
import { button, pick, press } from './controls'
import { visit } from './journey'

const box = (page: Page, name: string) => page.getByRole('combobox', { name, exact: true })

async function totals(page: Page) {
  const cells = page.locator('tfoot .numeric:not(.blank)')
  await cells.first().waitFor()
  return cells.allInnerTexts()
}

test('a voucher is posted once it balances, and the statement and the trial balance follow', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const interest = page.getByRole('row', { name: /Bank Interest/ })

  await page.goto('/admin/#/income-expense')
  await press(page, 'Trial Balance')
  await page.getByRole('row', { name: /Hall Rent/ }).waitFor()
  expect(await interest.count()).toBe(0)

  await press(page, 'Make Journal Entry')
  await pick(box(page, 'Account 1'), 'Current Account')
  await page.getByLabel('Debit 1').fill('1250.30')
  await pick(box(page, 'Account 2'), 'Bank Interest')
  await page.getByLabel('Credit 2').fill('1250.10')
  await page.getByLabel('Narration').fill('Interest for the quarter')
  await press(page, 'Save')
  await page.getByText('Total Debit and Total Credit must be equal !').waitFor()

  // A look at another section keeps what was typed, and leaving the screen from there still asks first.
  await press(page, 'Statement')
  await button(page, 'Search').waitFor()
  await page.evaluate(() => (location.hash = '#/tally'))
  await press(page, 'Keep Editing')
  await press(page, 'Make Journal Entry')

  await pick(box(page, 'Account 3'), 'Bank Interest')
  await page.getByLabel('Credit 3').fill('0.20')
  const route = 'POST payment/v1/society/12/addmultipleentrytransaction'
  const post = demo.holdReplies(route)
  await press(page, 'Save')
  await expect.poll(() => demo.getBodies(route)).toMatchObject([{ total_amount: 1250.3 }])
  // The next one's date, begun too early, becomes no other date.
  await page.keyboard.type('1')
  post()
  await page.getByText('The previous entry was still being saved while you were typing.').waitFor()
  await page.keyboard.type('2282026')
  await press(page, 'OK')
  await page.getByText('Your last voucher was saved.').waitFor()
  await page.locator('[type=date]:focus').waitFor()
  expect(await page.getByLabel('Transaction Date').inputValue()).toBe('')

  await press(page, 'Statement')
  await press(page, 'Non Resident Income')
  await pick(box(page, 'Account or group'), 'Bank Interest')
  await press(page, 'Search')
  await page.getByText('1,250.30 CR').waitFor()

  await press(page, 'Trial Balance')
  await interest.getByText('1,250.30').first().waitFor()
  const [debit, credit, closingDebit, closingCredit] = await totals(page)
  expect(debit).toMatch(/\d\.\d\d$/)
  expect([debit, closingDebit]).toEqual([credit, closingCredit])
})

test('an expense with GST is posted in three debits, and the trial balance agrees', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  await page.goto('/admin/#/income-expense')
  await press(page, 'Trial Balance')
  const [before] = await totals(page)

  await press(page, 'Expenses')
  await press(page, 'Add')
  await pick(box(page, 'Expense Account'), 'Repairs')
  await pick(box(page, 'Paid From'), 'Current Account')
  await page.getByRole('spinbutton', { name: 'Amount' }).fill('1180.30')
  // Scrolling on over the field must not change its amount.
  await page.getByRole('spinbutton', { name: 'Amount' }).hover()
  await page.mouse.wheel(0, 100)
  await page.getByLabel('Paid To').fill('Bright Lamps')
  await page.getByLabel('GST applies').check()
  for (const tax of ['CGST', 'SGST']) await page.getByLabel(tax, { exact: true }).fill('90.10')
  await pick(box(page, 'CGST Account'), 'CGST')
  await press(page, 'Save')
  await page.getByText('GST Details with Amount and Account needs to be filled if selected').waitFor()
  await pick(box(page, 'SGST Account'), 'SGST')
  await press(page, 'Save')
  await page.getByRole('row', { name: /1,180.30 Bright Lamps SGST/ }).waitFor()
  const debits = [
    { id: 5002, amount: 1000.1 },
    { id: 2302, amount: 90.1 },
    { id: 2301, amount: 90.1 },
  ]
  expect(demo.getRequests('POST payment/v1/society/12/addmultipleentrytransaction')).toMatchObject([{ body: { debits } }])

  await press(page, 'Trial Balance')
  const after = formatMoney(sumAmounts([before!.replaceAll(',', ''), 1180.3]))
  await expect.poll(async () => (await totals(page)).slice(0, 2)).toEqual([after, after])
})

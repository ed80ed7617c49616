import { expect, test } from 'vitest'
import { visit } from './journey'

test('a voucher is posted once it balances, and the statement and the trial balance follow', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  async function pick(field: string, typed: string) {
    await page.getByRole('combobox', { name: field, exact: true }).fill(typed)
    await page.getByRole('option', { name: typed }).click()
  }
  const interest = page.getByRole('row', { name: /Bank Interest/ })

  await page.goto('/admin/#/income-expense')
  await press('Trial Balance')
  await page.getByRole('row', { name: /Hall Rent/ }).waitFor()
  expect(await interest.count()).toBe(0)

  await press('Make Journal Entry')
  await pick('Account 1', 'Current Account')
  await page.getByLabel('Debit 1').fill('1250.30')
  await pick('Account 2', 'Bank Interest')
  await page.getByLabel('Credit 2').fill('1250.10')
  await page.getByLabel('Narration').fill('Interest for the quarter')
  await press('Save')
  await page.getByText('Total Debit and Total Credit must be equal !').waitFor()

  await pick('Account 3', 'Bank Interest')
  await page.getByLabel('Credit 3').fill('0.20')
  await press('Save')
  await page.getByText('The last voucher is in the books.').waitFor()
  const sent = demo.sent('POST payment/v1/society/12/addmultipleentrytransaction')
  expect(sent).toMatchObject([{ body: { total_amount: 1250.3 } }])

  await press('Statement')
  await press('Non Resident Income')
  await pick('Account or group', 'Bank Interest')
  await press('Show')
  await page.getByText('1,250.30 CR').waitFor()

  await press('Trial Balance')
  await interest.getByText('1,250.30').first().waitFor()
  const [debit, credit, closingDebit, closingCredit] = await page.locator('tfoot .numeric:not(.blank)').allInnerTexts()
  expect(debit).toMatch(/\d\.\d\d$/)
  expect([debit, closingDebit]).toEqual([credit, closingCredit])
})

import { expect, test } from 'vitest'
import { readTextTable } from '../scripts/tables.ts'
import { openPage } from './journey'

test('a technician switches to Khmer, and stays in the open work order', async () => {
  const { page } = await openPage({ as: 'groundstaff', deployment: 'technician', screen: 'phone' })
  await page.goto('/staff/index.html')
  await page.getByRole('button', { name: /Weekly check of the fire pump WO-/ }).click()
  await page.getByRole('button', { name: 'Select your language' }).click()
  await page.getByRole('button', { name: 'Khmer' }).click()

  await page.getByRole('button', { name: String(readTextTable('own/km').BACK_TO_LIST) }).waitFor()
  await page.getByRole('article', { name: 'Weekly check of the fire pump' }).waitFor()
  expect(await page.locator('html').getAttribute('lang')).toBe('km')
})

test('an administrator switches to Hindi, and stays on the help desk', async () => {
  const { page } = await openPage({ as: 'admin' })
  await page.goto('/admin/#/complaint')
  await page.getByRole('button', { name: 'Select your language' }).click()
  await page.getByRole('button', { name: 'Hindi' }).click()

  await page.getByRole('button', { name: String(readTextTable('hi').PRINT_QR_CODE) }).waitFor()
  expect(page.url()).toMatch(/#\/complaint$/)
})

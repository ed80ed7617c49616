import { getCharges } from '@demo/books/charges'
import { getCycles } from '@demo/books/cycles'
import { getBooks } from '@demo/books/sampleBooks'
import { planIdsByUser } from '@demo/books/plans'
import { getCustomCharges, getIndividualCharges } from '@demo/books/unitTerms'
import type { Site } from '@demo/core/route'
import { getPlanTemplateLinks } from '@demo/templates/samples'
import { expect, test } from 'vitest'
import { expectMessage, pressFirst } from './controls'
import { openPage } from './journey'

function removeBilling(site: Site): void {
  const books = getBooks(site)
  for (const voucher of [...books.vouchers]) books.removeRecord(voucher)
  for (const getList of [getCustomCharges, getIndividualCharges, getCharges, getCycles, getPlanTemplateLinks])
    getList(site).length = 0
  site.society.billTypes.length = 0
  planIdsByUser(site).clear()
}

test('a society without billing is guided from its first plan to a previewed bill', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const press = (name: string) => pressFirst(page, name)
  const waitForStep = (step: string) => page.getByRole('button', { name: step, pressed: true }).waitFor()
  removeBilling(demo.site)

  await page.goto('/admin/#/billing-service')
  await page.getByRole('radio', { name: 'Maintenance' }).check()
  await press('Next')
  await page.getByRole('radio', { name: 'Common Area Maintenance Bill' }).check()
  await page.getByText('Billed to').waitFor()
  await press('Next')

  await press('Add New Tariff')
  await expect.poll(() => page.getByRole('textbox', { name: 'Charge Name' }).inputValue()).not.toBe('')
  await page.getByLabel('Charge Rate').fill('200')
  await page.getByLabel('Add the charge to the bill plan "Maintenance"').waitFor()
  await press('Save')
  await expect.poll(() => demo.site.society.billTypes[0]?.charges).toHaveLength(1)
  await press('Next')

  await press('Add Billing Cycle')
  await press('Save')
  await expect.poll(() => getCycles(demo.site)).toHaveLength(1)
  await press('Next')
  await waitForStep('5. Customer')
  await press('Next')

  await page.getByLabel('A-101').uncheck()
  await expectMessage(page, 'The bill plan has been mapped.', press('Save'))

  await page.getByRole('heading', { name: 'Maintenance Bill' }).waitFor()
  await page.getByText('Unit A-102').waitFor()
  await page.getByRole('row', { name: /Monthly charge/ }).waitFor()
  expect(getBooks(demo.site).bills).toEqual([])

  await press('Done')
  await page.goto('/admin/#/billing-configuration')
  await press('Add New Tariff')
  await page.getByLabel('Charge Name').last().waitFor()
  expect(await page.getByText('Add the charge to the bill plan').count()).toBe(0)
})

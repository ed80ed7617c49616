import { getCharges } from '@demo/books/charges'
import { getCycles } from '@demo/books/cycles'
import { calculateBill } from '@demo/books/calculateBill'
import { SAMPLE_UNITS } from '@demo/books/plans'
import { expect, test } from 'vitest'
import { expectMessage, press } from './controls'
import { openPage } from './journey'

test('a charge with slabs and tax joins a plan, a unit is mapped to it, and its bill has the charge', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const getSlabField = (number: number, cell: string) =>
    page.getByRole('group', { name: `Slab ${number}` }).getByLabel(cell)

  await page.goto('/admin/#/billing-configuration')
  await press(page, 'Add New Tariff')
  await page.getByRole('textbox', { name: 'Charge Name' }).fill('Garden')
  await page.getByRole('combobox', { name: 'Unit Column' }).selectOption('AREA')
  await page.getByRole('combobox', { name: 'Tax', exact: true }).selectOption({ label: 'GST 18%' })
  await press(page, 'Slabs')
  await getSlabField(1, 'To').fill('500')
  await getSlabField(1, 'Rate').fill('0.5')
  await press(page, 'Add Slabs')
  await getSlabField(2, 'Rate').fill('0.50')
  await press(page, 'Save')
  await page.getByText("Two slabs can't have the same rate.").waitFor()
  await getSlabField(2, 'Rate').fill('0.25')
  await expectMessage(page, 'The charge has been added.', press(page, 'Save'))

  await page.goto('/admin/#/bill-type')
  await page
    .getByRole('row', { name: /^Maintenance/ })
    .getByRole('button')
    .first()
    .click()
  await page.getByRole('checkbox', { name: /Garden/ }).check()
  await press(page, 'Save')
  await page
    .getByRole('row', { name: /Water, Garden/ })
    .getByRole('button', { name: 'Unit Mapping' })
    .click()
  await page.getByRole('button', { name: /^Unmapped/ }).click()
  await page.getByLabel(SAMPLE_UNITS.noPlan.flat_no).check()
  await expectMessage(page, 'The bill plan has been mapped.', press(page, 'Save'))

  // The unit has 850 square feet: 500 of them cost 0.50 each, and the rest 0.25.
  const bill = { [getCharges(demo.site).at(-1)!.id]: { cur: { tamt: 337.5, ttax: 60.76 } } }
  expect(calculateBill(demo.site, SAMPLE_UNITS.noPlan, getCycles(demo.site)[0]!)).toMatchObject({ bill })
})

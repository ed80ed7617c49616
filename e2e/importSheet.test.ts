import { expect, test } from 'vitest'
import { press } from './controls'
import { openPage } from './journey'

test('contracts are imported from a sheet of which one heading is mapped by hand', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  await page.goto('/vantix/#!/site/12/work-order')
  await page.getByRole('link', { name: 'Contract & AMC' }).click()
  await page.getByRole('button', { name: /^Import/ }).click()

  const wizard = page.frameLocator('iframe')
  await wizard.locator('[type=file]').setInputFiles({ name: 'contracts.xlsx', mimeType: '', buffer: Buffer.from('x') })
  await wizard.getByRole('button', { name: 'Next' }).click()
  await wizard.getByRole('radio', { name: 'Add' }).check()
  await wizard.getByRole('button', { name: 'Next' }).click()
  const reference = wizard.getByRole('combobox', { name: 'Reference' })
  await reference.selectOption({ label: 'Contract No' })
  expect(await reference.locator('optgroup[label="Mapped Field(s)"] :checked').textContent()).toBe('Contract No')
  await press(wizard, 'Import')
  await wizard.getByRole('dialog', { name: '4 fields are not mapped' }).getByRole('button', { name: 'OK' }).click()
  await wizard.getByText('The file has been imported.').waitFor()

  const { body } = demo.getRequests('POST form/v1/society/:site/importexceldata')[0]!
  expect(body).toMatchObject({ mapping: '{"Reference":"contract_no"}', module_id: '906', action: '1' })
  expect(body.file.name).toBe('contracts.xlsx')
})

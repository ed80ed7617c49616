import { expect, test } from 'vitest'
import { visit } from './journey'

test('a right that is taken from a role group leaves that group’s menu', async () => {
  const { page } = await visit({ as: 'admin' })
  const inMenu = (name: string) => page.getByRole('navigation').getByText(name, { exact: true })

  await page.goto('/admin/#/add-role-nonresident')
  await page.getByRole('row', { name: 'Estate Manager' }).getByRole('button', { name: 'Edit Permission' }).click()
  await inMenu('Inventory').waitFor()
  await page.getByRole('tab', { name: 'Services' }).click()
  await page.getByLabel('Inventory: WRITE').uncheck()
  await page.getByRole('button', { name: 'Save' }).click()
  await inMenu('Inventory').waitFor({ state: 'detached' })

  await page.reload()
  await page.getByRole('tab', { name: 'Services' }).click()
  expect(await page.getByLabel('Inventory: WRITE').isChecked()).toBe(false)
  expect([await inMenu('Inventory').count(), await inMenu('Visitor').count()]).toEqual([0, 1])
})

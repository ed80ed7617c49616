import { refusal } from '@demo/core/route'
import { dayFromToday } from '@demo/core/sample'
import { expect, test } from 'vitest'
import { visit } from './journey'

test('a contract is renewed after a refused first attempt, which leaves it in force', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const contracts = () => demo.site.graph.findAll('AMC', { Name: 'Lift maintenance' }).map(({ Status, To }) => [Status, To])
  const mend = demo.setReply('POST ppm/v3/amc', refusal('The vendor is blocked.'))

  await page.goto('/vantix/#!/site/12/work-order')
  await page.getByRole('link', { name: 'Contract & AMC' }).click()
  await page.getByRole('button', { name: /^Lift maintenance/ }).click()
  await page.getByRole('button', { name: 'Renew' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('To').fill(dayFromToday(500))
  await dialog.getByRole('button', { name: 'Renew' }).click()
  await page.getByText('The vendor is blocked.').waitFor()
  expect(contracts()).toEqual([['OPEN', dayFromToday(24)]])

  mend()
  await dialog.getByRole('button', { name: 'Renew' }).click()
  await dialog.waitFor({ state: 'hidden' })
  expect(contracts()).toEqual([
    ['EXPIRED', dayFromToday(24)],
    ['ACTIVE', dayFromToday(500)],
  ])

  await page.getByRole('button', { name: 'Active 3' }).click()
  await page.getByRole('button', { name: /^Lift maintenance Active.*Lift A Skyrise Elevators/ }).waitFor()
})

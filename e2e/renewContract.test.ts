import { refusal } from '@demo/core/route'
import { dayFromToday } from '@demo/core/sampleHelpers'
import { expect, test } from 'vitest'
import { openPage } from './journey'

test('a contract is renewed after a refused first attempt, which leaves it in force', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const getContracts = () =>
    demo.site.graph.findAll('AMC', { Name: 'Lift maintenance' }).map(({ Status, To }) => [Status, To])
  const restoreReply = demo.setReply('POST ppm/v3/amc', refusal('The vendor is blocked.'))

  await page.goto('/vantix/#!/site/12/work-order')
  await page.getByRole('link', { name: 'Contract & AMC' }).click()
  await page.getByRole('button', { name: /^Lift maintenance/ }).click()
  await page.getByRole('button', { name: 'Renew' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('To').fill(dayFromToday(500))
  await dialog.getByRole('button', { name: 'Renew' }).click()
  await page.getByText('The vendor is blocked.').waitFor()
  expect(getContracts()).toEqual([['OPEN', dayFromToday(24)]])

  restoreReply()
  await dialog.getByRole('button', { name: 'Renew' }).click()
  await dialog.waitFor({ state: 'hidden' })
  expect(getContracts()).toEqual([
    ['EXPIRED', dayFromToday(24)],
    ['ACTIVE', dayFromToday(500)],
  ])

  await page.getByRole('button', { name: 'Active 3' }).click()
  await page.getByRole('button', { name: /^Lift maintenance Active.*Lift A Skyrise Elevators/ }).waitFor()
})

import { expect, test } from 'vitest'
import { rowWith } from './controls'
import { openPage } from './journey'

test('a resident makes a pass and allows a visit', async () => {
  const { page, demo } = await openPage({ as: 'resident' })
  const releaseReply = demo.holdReplies('POST visitor/v1/society/:society/search')

  await page.goto('/admin/#/resident/pass')
  await page.getByRole('button', { name: 'Generate Pass' }).click()
  await page.getByRole('textbox', { name: 'Mobile' }).fill('9811100001')
  // The reply fills in the name just when the person is about to type it.
  const name = page.getByRole('textbox', { name: 'Visitor Name' })
  await name.focus()
  releaseReply()
  await expect.poll(() => name.inputValue()).toBe('Sunil Rao')
  await page.keyboard.type('Sunil Rao')
  expect(await name.inputValue()).toBe('Sunil Rao')
  await page.getByLabel('Invitation Time').first().fill('18:05')
  await page.getByLabel('Recurring Pass').check()
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByText('Select Days for Recurring Pass').waitFor()
  await page.getByRole('checkbox', { name: 'Wed' }).check()
  await page.getByRole('button', { name: 'Save' }).click()
  await rowWith(page, 'Wed').getByText('Sunil Rao').waitFor()

  await page.getByRole('tab', { name: 'Search Visit' }).click()
  await rowWith(page, 'Kiran Shetty').getByRole('button', { name: 'Allow' }).click()
  await rowWith(page, 'Kiran Shetty').getByText('Visit Accepted').waitFor()
  expect(demo.requests.find(({ path }) => path.endsWith('allowVisit'))?.body).toEqual({ allow: 1, visitId: 1 })
})

import { expect, test } from 'vitest'
import { visit } from './journey'

test('a form is corrected from the keyboard alone', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const focused = () => page.locator('label:focus-within').innerText()
  await page.goto('/admin/#/complaint')
  await page.getByRole('button', { name: 'New Complaint' }).click()
  const form = page.getByRole('dialog', { name: 'New Complaint' })
  await form.getByRole('button', { name: 'Plumbing' }).click()
  await form.getByRole('button', { name: 'Leaking tap' }).click()
  const submit = () => form.getByRole('button', { name: 'Log complaint' }).press('Enter')

  // Tab keeps a unit's whole number, and no part of one.
  for (const typed of ['b-30', 'b-304']) {
    await submit()
    await expect.poll(focused).toMatch(/^Unit.*Please select either valid unit/s)
    await page.keyboard.type(typed)
    await page.keyboard.press('Tab')
  }

  // The browser's own objection is shown in the same way.
  await form.getByLabel('Ask for a visit time').press('Space')
  await form.getByLabel('Visit Date').fill('2020-01-31')
  await submit()
  await expect.poll(focused).toContain('date should be today or future date')

  await form.getByLabel('Ask for a visit time').press('Space')
  await submit()
  await form.waitFor({ state: 'detached' })
  expect(demo.site.helpDesk.complaints[0]).toMatchObject({ flat_no: 'B-304', sub_category: 'Leaking tap' })
})

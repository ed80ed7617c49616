import { readFileSync } from 'node:fs'
import { times } from '@demo/core/sampleHelpers'
import { expect, test } from 'vitest'
import { button, expectMessage, press } from './controls'
import { openPage } from './journey'

async function openHelpDesk() {
  const opened = await openPage({ as: 'admin' })
  const { page } = opened
  await page.setViewportSize({ width: 1366, height: 800 })
  await page.goto('/admin/#/complaint')
  await page.getByRole('navigation', { name: 'Pages' }).waitFor()
  return { ...opened, search: () => press(page, 'Search') }
}

test('the largest search form, the status counts, ten rows and the pager fit on a small desktop screen', async () => {
  const { page, search } = await openHelpDesk()
  await page.getByLabel('Search by').selectOption('Date')
  await page.getByLabel('From').fill('2020-01-01')
  await search()
  await page.getByRole('group', { name: 'Status' }).waitFor()

  expect(await page.locator('tbody tr').count()).toBe(10)
  const pager = (await page.getByRole('navigation', { name: 'Pages' }).boundingBox())!
  expect(pager.y + pager.height).toBeLessThanOrEqual(800)
})

test('a long list says how many rows are loaded, keeps its headings in view, and recovers from an invalid reply', async () => {
  const { page, demo, search } = await openHelpDesk()
  const objects = times(130, (n) => ({ ...demo.site.helpDesk.complaints[0], id: n, com_no: `=X${n}` }))
  demo.setReply('GET main/complaintBy', { unheard_of: true })
  await search()
  const tryAgainButton = page.getByRole('button', { name: 'Try Again' })
  await tryAgainButton.waitFor()
  demo.setReply('GET main/complaintBy', { objects, count: 400 })
  await tryAgainButton.click()
  await page.getByText('Only 130 of 400 rows are loaded.').waitFor()

  await page.getByLabel('Filter this list').fill('=X')
  const rows = page.locator('tbody tr')
  expect(await rows.count()).toBeLessThan(130)
  await rows.first().hover()
  await expect.poll(() => page.mouse.wheel(0, 9000).then(() => rows.count())).toBe(130)
  const heading = (await page.getByRole('columnheader', { name: 'Summary' }).boundingBox())!
  expect(heading.y).toBeGreaterThan(0)

  const [file] = await Promise.all([page.waitForEvent('download'), page.getByRole('button', { name: 'CSV' }).click()])
  const lines = readFileSync(await file.path(), 'utf8')
    .trimEnd()
    .split('\n')
  expect(lines).toHaveLength(133)
  expect(lines[1]).toMatch(/^"'=X0"/)
  expect(lines.at(-1)).toBe('"Only 130 of 400 rows are loaded."')
})

test("a double click on a dialog's button does not open the row behind it", async () => {
  const { page } = await openPage({ as: 'admin' })
  await page.goto('/admin/#/payment')
  await page.locator('tbody').getByRole('checkbox').first().check()
  await press(page, 'Send Sms')
  await expectMessage(page, 'The receipt has been sent', button(page, 'OK').dblclick())
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('messages and row counts appear in elements that exist beforehand, so that screen readers announce them', async () => {
  const { page } = await openPage({ as: 'admin' })
  await page.goto('/admin/#/activate-users')
  const statusRegion = await page.getByRole('status').filter({ hasText: '1–10 of' }).elementHandle()
  await page.getByPlaceholder('Filter this list').fill('nobody')
  await expect.poll(() => statusRegion!.textContent()).toBe('Nothing matches.')
  await page.getByPlaceholder('Filter this list').fill('Anita Desai')
  await expect.poll(() => statusRegion!.textContent()).toBe('1–1 of 1')

  const announcedTexts = await page.evaluateHandle(() => {
    const texts = new Set<string | null>()
    const recordTexts = () =>
      document.querySelectorAll('.toasts [role]').forEach((toast) => texts.add(toast.textContent))
    new MutationObserver(recordTexts).observe(document.body, { childList: true, subtree: true })
    return texts
  })
  await page.getByLabel('Search by').selectOption({ index: 0 })
  await page.getByRole('button', { name: 'Search' }).click()
  await expect.poll(() => announcedTexts.evaluate((texts) => [...texts])).toEqual(['', 'Please select input'])
})

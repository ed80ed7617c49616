import { readFileSync } from 'node:fs'
import { times } from '@demo/core/sample'
import { expect, test } from 'vitest'
import { button, press, told } from './controls'
import { visit } from './journey'

async function openHelpDesk() {
  const visited = await visit({ as: 'admin' })
  const { page } = visited
  await page.setViewportSize({ width: 1366, height: 800 })
  await page.goto('/admin/#/complaint')
  await page.getByRole('navigation', { name: 'Pages' }).waitFor()
  return { ...visited, search: () => press(page, 'Search') }
}

test("a small desk's screen holds the widest search, the counts, ten rows and the pager", async () => {
  const { page, search } = await openHelpDesk()
  await page.getByLabel('Search by').selectOption('Date')
  await page.getByLabel('From').fill('2020-01-01')
  await search()
  await page.getByRole('group', { name: 'Status' }).waitFor()

  expect(await page.locator('tbody tr').count()).toBe(10)
  const pager = (await page.getByRole('navigation', { name: 'Pages' }).boundingBox())!
  expect(pager.y + pager.height).toBeLessThanOrEqual(800)
})

test('a long list says what is loaded, keeps its headings in view, and recovers from a reply that is no list', async () => {
  const { page, demo, search } = await openHelpDesk()
  const objects = times(130, (n) => ({ ...demo.site.helpDesk.complaints[0], id: n, com_no: `=X${n}` }))
  demo.setReply('GET main/complaintBy', { unheard_of: true })
  await search()
  const failure = page.getByRole('button', { name: 'Try Again' })
  await failure.waitFor()
  demo.setReply('GET main/complaintBy', { objects, count: 400 })
  await failure.click()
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

test('a double click that answers a question opens no row below it', async () => {
  const { page } = await visit({ as: 'admin' })
  await page.goto('/admin/#/payment')
  await page.locator('tbody').getByRole('checkbox').first().check()
  await press(page, 'Send Sms')
  await told(page, 'The receipt has been sent', button(page, 'OK').dblclick())
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('a screen reader knows the place of a message, and of what a filter leaves, before the words come', async () => {
  const { page } = await visit({ as: 'admin' })
  await page.goto('/admin/#/activate-users')
  const region = await page.getByRole('status').filter({ hasText: '1–10 of' }).elementHandle()
  await page.getByPlaceholder('Filter this list').fill('nobody')
  await expect.poll(() => region!.textContent()).toBe('Nothing matches.')
  await page.getByPlaceholder('Filter this list').fill('Anita Desai')
  await expect.poll(() => region!.textContent()).toBe('1–1 of 1')

  const heard = await page.evaluateHandle(() => {
    const texts = new Set<string | null>()
    const look = () => document.querySelectorAll('.toasts [role]').forEach((note) => texts.add(note.textContent))
    new MutationObserver(look).observe(document.body, { childList: true, subtree: true })
    return texts
  })
  await page.getByLabel('Search by').selectOption({ index: 0 })
  await page.getByRole('button', { name: 'Search' }).click()
  await expect.poll(() => heard.evaluate((texts) => [...texts])).toEqual(['', 'Please select input'])
})

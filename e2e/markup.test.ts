import { expect, test } from 'vitest'
import { visit } from './journey'

// The sanitiser needs a real browser: under the unit tests' page it lets everything through.
test('a notice cannot run, pass for a setting, or lead the app away', async () => {
  const { page, demo } = await visit({ as: 'resident' })
  const elsewhere = '/outside/visitors/'
  const notice = `<img src="/icon.svg" name="PROBE_PICTURE" onload="window.PROBE_RAN = 1">
    <a id="PROBE_URL" href="${elsewhere}">Plain link</a>
    <svg width="200" height="40"><a href="${elsewhere}" target="_top"><text y="20">Drawn link</text></a></svg>`
  for (const record of demo.site.society.notices) record.notice = notice

  await page.goto('/admin/')
  await page
    .getByRole('button', { name: /notice/i })
    .first()
    .click()
  for (const link of ['Plain link', 'Drawn link']) {
    const opening = page.context().waitForEvent('page')
    await page.getByRole('dialog').getByText(link).first().click()
    const opened = await opening
    await opened.waitForURL(`**${elsewhere}`)
    expect(await opened.evaluate(() => window.opener)).toBeNull()
  }
  expect(
    await page.evaluate(() => ['PROBE_PICTURE', 'PROBE_URL', 'PROBE_RAN'].filter((name) => name in window)),
  ).toEqual([])
})

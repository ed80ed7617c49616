import { expect, test } from 'vitest'
import { openPage } from './journey'

// This needs a real browser: in the simulated page of the unit tests, the sanitiser removes nothing.
test("a notice cannot run a script, define a setting, or replace the app's page", async () => {
  const { page, demo } = await openPage({ as: 'resident' })
  const otherAddress = '/outside/visitors/'
  const hostileNotice = `<img src="/icon.svg" name="PROBE_PICTURE" onload="window.PROBE_RAN = 1">
    <a id="PROBE_URL" href="${otherAddress}">Plain link</a>
    <svg width="200" height="40"><a href="${otherAddress}" target="_top"><text y="20">Drawn link</text></a></svg>`
  for (const record of demo.site.society.notices) record.notice = hostileNotice

  await page.goto('/admin/')
  await page
    .getByRole('button', { name: /notice/i })
    .first()
    .click()
  for (const link of ['Plain link', 'Drawn link']) {
    const opening = page.context().waitForEvent('page')
    await page.getByRole('dialog').getByText(link).first().click()
    const openedPage = await opening
    await openedPage.waitForURL(`**${otherAddress}`)
    expect(await openedPage.evaluate(() => window.opener)).toBeNull()
  }
  expect(
    await page.evaluate(() => ['PROBE_PICTURE', 'PROBE_URL', 'PROBE_RAN'].filter((name) => name in window)),
  ).toEqual([])
})

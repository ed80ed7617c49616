import type { Browser } from 'playwright-core'
import { afterAll, expect, onTestFinished } from 'vitest'
import { getRepoPath } from '../scripts/paths.ts'
import { launchBrowser, openPageWithServer, type PageOptions } from './browser'

let browser: Promise<Browser> | undefined
afterAll(async () => (await browser)?.close())

/**
 * Opens a page for a journey: `const { page, demo } = await openPage({ as: 'admin' })`. The test fails if the page
 * sends a request that the demo site does not know, or if its console has an error or warning that `expectedErrors`
 * does not match. A failed test leaves a screenshot in e2e/failures.
 */
export async function openPage(options: PageOptions & { expectedErrors?: RegExp } = {}) {
  const opened = await openPageWithServer(await (browser ??= launchBrowser()), options)
  onTestFinished(async ({ task }) => {
    const path = getRepoPath('e2e/failures', `${task.name.replace(/\W+/g, '-')}.png`)
    if (task.result?.state === 'fail') await opened.page.screenshot({ path })
    await opened.close()
    expect(opened.demo.unknownRequests, 'requests that the demo site does not know').toEqual([])
    const unexpectedErrors = opened.problems.filter((problem) => !options.expectedErrors?.test(problem))
    expect(unexpectedErrors, 'console output').toEqual([])
  })
  return opened
}

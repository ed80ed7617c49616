import type { Browser } from 'playwright-core'
import { afterAll, expect, onTestFinished } from 'vitest'
import { inRepo } from '../scripts/paths.ts'
import { launchBrowser, openVisit, type Visitor } from './browser'

let browser: Promise<Browser> | undefined
afterAll(async () => (await browser)?.close())

/**
 * Starts a journey: `const { page, demo } = await visit({ as: 'admin' })`. It fails on a request that the demo site
 * does not know, and on console output that `expected` does not match. A failed one leaves a picture in e2e/failures.
 */
export async function visit(visitor: Visitor & { expected?: RegExp } = {}) {
  const opened = await openVisit(await (browser ??= launchBrowser()), visitor)
  onTestFinished(async ({ task }) => {
    const path = inRepo('e2e/failures', `${task.name.replace(/\W+/g, '-')}.png`)
    if (task.result?.state === 'fail') await opened.page.screenshot({ path })
    await opened.close()
    expect(opened.demo.unknownRequests, 'requests that the demo site does not know').toEqual([])
    const surprises = opened.problems.filter((problem) => !visitor.expected?.test(problem))
    expect(surprises, 'console output').toEqual([])
  })
  return opened
}

// Opens every address on a desk and a phone. For some only: ONLY=bill,payment npm run journeys -- everyScreen
import axe from 'axe-core'
import type { Browser, Page, Request } from 'playwright-core'
import { afterAll, beforeAll, test } from 'vitest'
import { APPS } from './addresses'
import { launchBrowser, openVisit } from './browser'

/** Starting an app costs more than a screen, so one page opens this many in turn. Pages run side by side. */
const SCREENS_A_PAGE = 20

const isWanted = (address: string) => (process.env.ONLY ?? '').split(',').some((part) => address.includes(part))

const rounds = APPS.flatMap(({ addresses, ...app }) => {
  const left = addresses.filter(isWanted)
  const shares = Array.from({ length: Math.ceil(left.length / SCREENS_A_PAGE) }, () => left.splice(0, SCREENS_A_PAGE))
  return shares.flatMap((share) =>
    (['desk', 'phone'] as const).map((screen) => ({ ...app, screen, share, first: share[0] })),
  )
})

let browser: Browser
beforeAll(async () => void (browser = await launchBrowser()))
afterAll(() => browser.close())

/** Runs in the page. */
function isDrawn(): boolean {
  const main = document.querySelector('main')
  return (
    Boolean(main?.textContent.trim() || main?.children.length) &&
    !document.querySelector('.progress[role=progressbar], .empty .spinner, [aria-busy=true] .sheet')
  )
}

function watchRequests(page: Page) {
  const pending = new Set<Request>()
  const requests = {
    sent: 0,
    /** Waits until the screen is drawn, no request is pending and none follows. */
    async settle() {
      for (let before = -1; pending.size || before !== requests.sent;) {
        before = requests.sent
        await page.waitForTimeout(50)
        await page.waitForFunction(isDrawn)
      }
    },
  }
  page.on('request', (request) => (pending.add(request), requests.sent++))
  page.on('requestfinished', (request) => pending.delete(request))
  page.on('requestfailed', (request) => pending.delete(request))
  return requests
}

/** Runs in the page. The frame is the same around every screen, so it is looked at once. */
async function faultsOnView(withFrame: boolean): Promise<string[]> {
  const tooWide = [...document.querySelectorAll('html, main')].filter((box) => box.scrollWidth > box.clientWidth + 1)
  const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(
    withFrame ? 'html' : 'main, dialog[open]',
    {
      resultTypes: ['violations'],
      iframes: false,
    },
  )
  return [
    ...tooWide.map((box) => `${box.localName} is ${box.scrollWidth - box.clientWidth} px too wide`),
    ...violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .map(({ help, nodes }) => `${help}: ${nodes[0]?.html.slice(0, 200)}`),
  ]
}

test.concurrent.for(rounds)(
  'the screens of $base from $first on, as $as on a $screen',
  async ({ base, as, screen, share }, { expect, onTestFinished }) => {
    const { page, demo, problems, close } = await openVisit(browser, { as, screen })
    onTestFinished(close)
    await page.addInitScript(`if (window === top) { ${axe.source} }`)
    const requests = watchRequests(page)

    const faults: string[] = []
    for (const address of share) {
      await page.goto(base + address)
      let seen: string[]
      let sentBefore: number
      do {
        await requests.settle().catch(() => problems.push('it never finishes loading'))
        sentBefore = requests.sent
        seen = await page.evaluate(faultsOnView, address === share[0])
        // While a list is reloaded, it is faded and its contrast is too low.
      } while (seen.length && requests.sent !== sentBefore && !problems.length)
      const unknown = demo.unknownRequests.splice(0).map((call) => `the demo site does not know ${call}`)
      faults.push(...[...problems.splice(0), ...unknown, ...seen].map((fault) => `${address}: ${fault}`))
    }
    expect(faults).toEqual([])
  },
)

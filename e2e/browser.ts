import type { AddressInfo } from 'node:net'
import { findUser, openSession } from '@demo/accounts/people'
import { createDemoSite } from '@demo/createDemoSite'
import { chromium, type Browser, type Page } from 'playwright-core'
import type { Role } from '@/common/session/sessionRecord'
import { findChromium } from '../scripts/findChromium.mjs'
import { DEPLOYMENTS, DIST } from '../scripts/paths.ts'
import { builtPages, startServer } from '../scripts/server.ts'

const SCREENS = {
  phone: { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true },
  desk: { viewport: { width: 1360, height: 860 } },
}

export interface Visitor {
  /** Signed in already: a role's demo account, or a user's id. */
  as?: Role | number
  deployment?: keyof typeof DEPLOYMENTS
  screen?: keyof typeof SCREENS
  /** More of the browser's local storage, such as `{ lang: 'hi' }`. */
  storage?: Record<string, string>
  /** The demo site of another visit, for two people who work on the same records. */
  demo?: ReturnType<typeof createDemoSite>
  /** How long the demo site takes to answer, in milliseconds. */
  delay?: number
}

/**
 * It speaks American English, since the journeys type dates as that writes them. The fake camera shows a test picture and
 * needs nobody to allow it.
 */
export const launchBrowser = () =>
  chromium.launch({
    executablePath: findChromium(),
    // Linux takes the language from here, other systems from the argument.
    env: { ...process.env, LANGUAGE: 'en_US' },
    args: [
      '--lang=en-US',
      '--no-proxy-server',
      '--disable-gpu',
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
    ],
  })

/** A blank page in a new profile, before a server of its own with the built pages and a new demo site. */
export async function openVisit(browser: Browser, visitor: Visitor = {}) {
  const { as, deployment = 'web', screen = 'desk', storage, delay, demo = createDemoSite() } = visitor
  const server = await startServer({ port: 0, settings: DEPLOYMENTS[deployment], demo, delay, pages: builtPages(DIST) })
  const origin = `http://localhost:${(server.address() as AddressInfo).port}`

  const session = as && { loggedinUserIndex: JSON.stringify(openSession(findUser(demo.site.users, as))) }
  const localStorage = Object.entries({ ...session, ...storage }).map(([name, value]) => ({ name, value }))
  const context = await browser.newContext({
    ...SCREENS[screen],
    baseURL: origin,
    timezoneId: 'Asia/Kolkata',
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
  })
  context.setDefaultTimeout(30_000)

  /** What the page wrote to its console as an error or a warning. */
  const problems: string[] = []
  context.on('weberror', (error) => problems.push(String(error.error())))
  context.on('console', (message) => {
    if (['error', 'warning'].includes(message.type())) problems.push(message.text())
  })

  async function close() {
    await context.close()
    server.closeAllConnections()
    server.close()
  }
  return { page: steady(await context.newPage()), demo, origin, problems, close }
}

/**
 * A dialog that has just closed takes a step back in the history, which can call off a `goto` or `reload` of the same
 * moment. A reload that was called off never ends.
 */
function steady(page: Page): Page {
  const goTo = page.goto.bind(page)
  const reload = page.reload.bind(page)
  page.goto = (...to) =>
    goTo(...to).catch((error: Error) => {
      if (!error.message.includes('ERR_ABORTED')) throw error
      return goTo(...to)
    })
  page.reload = () => reload({ timeout: 10_000 }).catch(() => reload())
  return page
}

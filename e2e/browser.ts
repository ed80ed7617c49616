import type { AddressInfo } from 'node:net'
import { findUser, openSession } from '@demo/accounts/people'
import { createDemoSite } from '@demo/createDemoSite'
import { chromium, type Browser, type Page } from 'playwright-core'
import type { Role } from '@/common/session/sessionRecord'
import { findChromium } from '../scripts/findChromium.mjs'
import { DIST, SETTINGS_FILES } from '../scripts/paths.ts'
import { createPageHandler, startServer } from '../scripts/server.ts'

const SCREEN_SIZES = {
  phone: { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true },
  desk: { viewport: { width: 1360, height: 860 } },
}

export interface PageOptions {
  /** Who is signed in: a role's demo account, or the user with this id. Without it, nobody is. */
  as?: Role | number
  deployment?: keyof typeof SETTINGS_FILES
  screen?: keyof typeof SCREEN_SIZES
  /** Additional values in the browser's local storage, such as `{ lang: 'hi' }`. */
  storage?: Record<string, string>
  /** The demo site of another page, so that two people can work on the same records. */
  demo?: ReturnType<typeof createDemoSite>
  /** How long the demo site waits before it replies, in milliseconds on average. */
  delay?: number
}

/**
 * The browser uses American English, because the journeys type dates in that format. Its fake camera shows a test
 * picture and needs no permission.
 */
export const launchBrowser = () =>
  chromium.launch({
    executablePath: findChromium(),
    // Linux reads the language from this variable, and other systems from the argument below.
    env: { ...process.env, LANGUAGE: 'en_US' },
    args: [
      '--lang=en-US',
      '--no-proxy-server',
      '--disable-gpu',
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
    ],
  })

/** Starts a server with the built pages and the demo site, and opens an empty page in a new browser profile. */
export async function openPageWithServer(browser: Browser, options: PageOptions = {}) {
  const { as, deployment = 'web', screen = 'desk', storage, delay, demo = createDemoSite() } = options
  const server = await startServer({
    port: 0,
    settingsFile: SETTINGS_FILES[deployment],
    demo,
    delay,
    servePage: createPageHandler(DIST),
  })
  const origin = `http://localhost:${(server.address() as AddressInfo).port}`

  const sessionRecord = as && { loggedinUserIndex: JSON.stringify(openSession(findUser(demo.site.users, as))) }
  const localStorage = Object.entries({ ...sessionRecord, ...storage }).map(([name, value]) => ({ name, value }))
  const context = await browser.newContext({
    ...SCREEN_SIZES[screen],
    baseURL: origin,
    timezoneId: 'Asia/Kolkata',
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
  })
  context.setDefaultTimeout(30_000)

  /** Errors and warnings from the page's console, and errors that the page did not catch. */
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
  return { page: retryAbortedLoads(await context.newPage()), demo, origin, problems, close }
}

/**
 * Repeats a `goto` or a `reload` that was aborted. A dialog goes one step back in the history when it closes, which can
 * cancel a navigation that starts at the same moment. A cancelled reload never ends, so it has a time limit.
 */
function retryAbortedLoads(page: Page): Page {
  const originalGoto = page.goto.bind(page)
  const originalReload = page.reload.bind(page)
  page.goto = (...args) =>
    originalGoto(...args).catch((error: Error) => {
      if (!error.message.includes('ERR_ABORTED')) throw error
      return originalGoto(...args)
    })
  page.reload = () => originalReload({ timeout: 10_000 }).catch(() => originalReload())
  return page
}

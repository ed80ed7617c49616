// Runs before and after each unit test, so that it starts with an empty page and the settings of the web deployment.
// The demo site answers all requests.
import { readFileSync } from 'node:fs'
import { runInNewContext } from 'node:vm'
import type { SentRequest } from '@demo/createDemoSite'
import { afterEach, beforeEach, expect, vi } from 'vitest'
import { setPageRequestSettings } from '../http/request'
import { setPrompts } from '../screen/prompts'
import { endSession } from '../session/session'
import { appCache } from '../society/appCache'
import { openViews } from '../ui/dialogs/backStack'
import { removeToasts } from '../toast'
import { dialogPrompts } from '../ui/dialogPrompts'
import { dialogs } from '../ui/dialogs/openDialog'
import { openAddress, demo, expectedLogs, openedAddresses, loggedLines, resetDemo, useSettings } from './harness'

const webSettings = {}
runInNewContext(readFileSync('src/public/settings.web.js', 'utf8'), webSettings)
// Some modules copy settings when they are loaded.
Object.assign(globalThis, webSettings)
setPrompts(dialogPrompts)

// Timers of a second or more never fire, unless the test uses `vi.useFakeTimers`. On a busy computer, seconds can pass
// between two lines of a test, so messages would disappear and requests would time out at random.
const { setTimeout: originalSetTimeout } = globalThis
globalThis.setTimeout = ((run: () => void, ms = 0, ...rest: []) =>
  originalSetTimeout(ms < 1000 ? run : () => {}, ms < 1000 ? ms : 0, ...rest)) as typeof setTimeout

async function fetchFromDemo(address: string, { method = 'GET', headers = {}, body }: Partial<SentRequest> = {}) {
  const reply = await demo.handleRequest({ method, url: new URL(address, location.href).href, headers, body })
  if (!reply) throw new TypeError('Failed to fetch')
  const text = async () => String(reply.body)
  return { ok: reply.status < 300, status: reply.status, text, json: async () => JSON.parse(await text()) }
}
// This is never restored, because some requests are sent only after their test has ended.
globalThis.fetch = fetchFromDemo as typeof fetch

beforeEach(() => {
  resetDemo()
  for (const list of [dialogs, openViews, loggedLines, expectedLogs, openedAddresses]) list.length = 0
  endSession()
  localStorage.clear()
  sessionStorage.clear()
  appCache.removeAll()
  removeToasts()
  document.body.replaceChildren()
  openAddress('admin/index.html')
  useSettings(webSettings)
  setPageRequestSettings({})
  vi.spyOn(location, 'replace').mockImplementation((address) => void openedAddresses.push(String(address)))
  for (const level of ['warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation((...parts) => void loggedLines.push(parts.join(' ')))
  }
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  expect(demo.unknownRequests, 'requests that the demo site does not know').toEqual([])
  const unexpectedLines = loggedLines.filter((line) => !expectedLogs.some((pattern) => pattern.test(line)))
  expect(unexpectedLines, 'console output; see expectLogged()').toEqual([])
})

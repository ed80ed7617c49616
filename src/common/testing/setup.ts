// Runs around every unit test: a clean page, the web deployment's settings, the demo site behind `fetch`.
import { readFileSync } from 'node:fs'
import { runInNewContext } from 'node:vm'
import type { Sent } from '@demo/createDemoSite'
import { afterEach, beforeEach, expect, vi } from 'vitest'
import { setPageRequestSettings } from '../http/request'
import { setPrompts } from '../screen/prompts'
import { endSession } from '../session/session'
import { appCache } from '../society/appCache'
import { layers } from '../ui/dialogs/backStack'
import { removeToasts } from '../toast'
import { dialogPrompts } from '../ui/dialogPrompts'
import { dialogs } from '../ui/dialogs/openDialog'
import { openAddress, demo, expected, openedAddresses, logged, renewDemo, useSettings } from './harness'

const deployment = {}
runInNewContext(readFileSync('src/public/settings.web.js', 'utf8'), deployment)
// For the modules that copy settings as they load.
Object.assign(globalThis, deployment)
setPrompts(dialogPrompts)

// On a loaded machine, seconds pass between two lines of a test. So no message goes by itself and no patience ends,
// unless the test moves the clock (`vi.useFakeTimers`).
const { setTimeout: soon } = globalThis
globalThis.setTimeout = ((run: () => void, ms = 0, ...rest: []) =>
  soon(ms < 1000 ? run : () => {}, ms < 1000 ? ms : 0, ...rest)) as typeof setTimeout

async function fetchFromDemo(address: string, { method = 'GET', headers = {}, body }: Partial<Sent> = {}) {
  const reply = await demo.reply({ method, url: new URL(address, location.href).href, headers, body })
  if (!reply) throw new TypeError('Failed to fetch')
  const text = async () => String(reply.body)
  return { ok: reply.status < 300, status: reply.status, text, json: async () => JSON.parse(await text()) }
}
// For good: some requests come only after their test has ended.
globalThis.fetch = fetchFromDemo as typeof fetch

beforeEach(() => {
  renewDemo()
  for (const list of [dialogs, layers, logged, expected, openedAddresses]) list.length = 0
  endSession()
  localStorage.clear()
  sessionStorage.clear()
  appCache.removeAll()
  removeToasts()
  document.body.replaceChildren()
  openAddress('admin/index.html')
  useSettings(deployment)
  setPageRequestSettings({})
  vi.spyOn(location, 'replace').mockImplementation((address) => void openedAddresses.push(String(address)))
  for (const level of ['warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation((...said) => void logged.push(said.join(' ')))
  }
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  expect(demo.unknown, 'requests that the demo site does not know').toEqual([])
  const surprises = logged.filter((line) => !expected.some((pattern) => pattern.test(line)))
  expect(surprises, 'console output; see expectLogged()').toEqual([])
})

/*
 * Starts the real HTTP server over src/public and the demo site, and checks which paths it answers
 * and with which headers. Each test starts its own server, which is closed when the test finishes.
 */
import { get, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { storeFile } from '@demo/files/routes'
import { expect, onTestFinished, test } from 'vitest'
import { demo } from '@/common/testing/harness'
import { createPageHandler, startServer } from './server.ts'

async function startTestServer() {
  // Port 0 makes the system pick a free port, so the real one is read from `server.address()`
  // below.
  const server = await startServer({ port: 0, settingsFile: '', demo, servePage: createPageHandler('src/public') })
  onTestFinished(() => void server.close())
  const { address: host, port } = server.address() as AddressInfo
  /** Sends the path unchanged. `fetch` would remove the `..` first. */
  const requestPath = (path: string) =>
    new Promise<IncomingMessage>((resolve) =>
      get({ host, port, path, agent: false }, (reply) => resolve(reply.resume())),
    )
  return { host, requestPath }
}

test('the server listens only on this machine, and serves only files of its folder', async () => {
  const { host, requestPath } = await startTestServer()
  expect(host).toBe('127.0.0.1')
  expect((await requestPath('/icon.svg')).statusCode).toBe(200)
  // All three targets collapse to /package.json, because URL parsing resolves `%2e%2e` like `..`
  // and stops at the root. The handler then looks in src/public, which gives 404.
  for (const target of ['http://x/../../../../package.json', '/../../package.json', '/%2e%2e/%2e%2e/package.json']) {
    expect((await requestPath(target)).statusCode, target).toBe(404)
  }
})

test('a request for /favicon.ico is redirected to the icon', async () => {
  const { requestPath } = await startTestServer()
  const { statusCode, headers } = await requestPath('/favicon.ico')
  expect(statusCode).toBe(302)
  expect((await requestPath(headers.location!)).statusCode).toBe(200)
})

test('an uploaded page is served in a sandbox, however its path is written', async () => {
  const { requestPath } = await startTestServer()
  const storedPath = await storeFile(demo.site, `data:text/html;base64,${btoa('<script>steal()</script>')}`)
  // The second folder also resolves to /demo/files, so the sandbox header must depend on the
  // resolved path, not on the text of the request.
  for (const folder of ['/demo/files', '/demo/main/%2e%2e/files']) {
    const { headers } = await requestPath(`${folder}/${storedPath}`)
    expect(headers).toMatchObject({ 'content-type': 'text/html', 'content-security-policy': 'sandbox' })
  }
})

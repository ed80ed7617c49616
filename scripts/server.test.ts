import { get, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { storeFile } from '@demo/files/routes'
import { expect, onTestFinished, test } from 'vitest'
import { demo } from '@/common/testing/harness'
import { builtPages, startServer } from './server.ts'

async function serve() {
  const server = await startServer({ port: 0, settings: '', demo, pages: builtPages('src/public') })
  onTestFinished(() => void server.close())
  const { address: host, port } = server.address() as AddressInfo
  /** Unlike `fetch`, this sends the target as it is written. */
  const request = (path: string) =>
    new Promise<IncomingMessage>((answer) => get({ host, port, path, agent: false }, (reply) => answer(reply.resume())))
  return { host, request }
}

test('only this machine is served, and only from the folder of pages', async () => {
  const { host, request } = await serve()
  expect(host).toBe('127.0.0.1')
  expect((await request('/icon.svg')).statusCode).toBe(200)
  for (const target of ['http://x/../../../../package.json', '/../../package.json', '/%2e%2e/%2e%2e/package.json']) {
    expect((await request(target)).statusCode, target).toBe(404)
  }
})

test('a file that names no icon gets one, so that no browser reports a missing page', async () => {
  const { request } = await serve()
  const { statusCode, headers } = await request('/favicon.ico')
  expect(statusCode).toBe(302)
  expect((await request(headers.location!)).statusCode).toBe(200)
})

test('an uploaded page is served in a sandbox, by whatever path', async () => {
  const { request } = await serve()
  const stored = await storeFile(demo.site, `data:text/html;base64,${btoa('<script>steal()</script>')}`)
  for (const folder of ['/demo/files', '/demo/main/%2e%2e/files']) {
    const { headers } = await request(`${folder}/${stored}`)
    expect(headers).toMatchObject({ 'content-type': 'text/html', 'content-security-policy': 'sandbox' })
  }
})

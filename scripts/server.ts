import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import { extname, join, posix } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { setTimeout as wait } from 'node:timers/promises'
import { brotliCompressSync, constants, gzipSync } from 'node:zlib'
import { readSocietyFormat } from '@demo/bills/formats'
import type { DemoSite } from '@demo/createDemoSite'
import { getOutsidePage } from '@demo/outsidePages'

export type PageHandler = (request: IncomingMessage, response: ServerResponse) => unknown

interface ServerOptions {
  port: number
  /** The deployment's settings script, served as /settings.js. */
  settingsFile: string
  demo: DemoSite
  servePage: PageHandler
  /** How long the demo site waits before it replies, in milliseconds on average. */
  delay?: number
}

const CONTENT_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
}

/** By default, only this machine can reach the server, because the passwords of the demo site are public. */
export const HOST = process.env.HOST || '127.0.0.1'

/** Serves the pages of one deployment, with the demo site below /demo/. */
export function startServer(options: ServerOptions): Promise<Server> {
  const { port, settingsFile, demo, servePage, delay = Number(process.env.DELAY || 0) } = options
  async function handleRequest(request: IncomingMessage, response: ServerResponse) {
    const path = getPath(request)
    const demoPage = getOutsidePage(path) ?? readSocietyFormat(path)
    if (path.startsWith('/demo/')) await forwardToDemo(demo, delay, request, response)
    // Browsers request this icon when they show a file that names none, such as a text file.
    else if (path === '/favicon.ico') sendResponse(response, 302, { Location: '/icon.svg' }, '')
    else if (path === '/settings.js')
      sendResponse(response, 200, { 'Content-Type': CONTENT_TYPES['.js']! }, readFileSync(settingsFile))
    else if (demoPage) sendResponse(response, 200, { 'Content-Type': CONTENT_TYPES['.html']! }, demoPage)
    else await servePage(request, response)
  }
  const server = createServer((request, response) => {
    handleRequest(request, response).catch((error: unknown) => {
      console.error(error)
      sendResponse(response, 500, {}, 'The server could not answer this request.')
    })
  })
  return new Promise((resolve, reject) => server.once('error', reject).listen(port, HOST, () => resolve(server)))
}

export function createPageHandler(folder: string): PageHandler {
  return async (request, response) => {
    const path = getPath(request)
    const file = join(folder, path.endsWith('/') ? `${path}index.html` : path)
    const content = await readFile(file).catch((error: NodeJS.ErrnoException) => error.code ?? '')
    if (content === 'EISDIR') return sendResponse(response, 301, { Location: `${path}/` }, '')
    if (typeof content === 'string') return sendResponse(response, 404, {}, 'There is no such page.')
    const headers = {
      'Content-Type': CONTENT_TYPES[extname(file)] ?? 'application/octet-stream',
      // Browsers may keep built files, because a file with new content gets a new name.
      'Cache-Control': path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache',
    }
    sendResponse(response, 200, headers, content, true)
  }
}

/** The path from the root, without `..`, so that a request can only read files of the served folder. */
function getPath({ url = '/' }: IncomingMessage): string {
  const { pathname } = new URL(`http://localhost/${url.replace(/^\/+/, '')}`)
  return posix.normalize(pathname)
}

/**
 * Uploaded files are served in a sandbox, because a script in a page or an SVG must not use the app's session. PDFs are
 * the exception: they can't use it, and browsers don't show them in a sandbox.
 */
function createDemoHeaders(path: string, contentType: string): Record<string, string> {
  const isSandboxed = path.startsWith('/demo/files/') && contentType !== 'application/pdf'
  return {
    'Content-Type': contentType,
    'X-Content-Type-Options': 'nosniff',
    ...(isSandboxed && { 'Content-Security-Policy': 'sandbox' }),
  }
}

async function forwardToDemo(demo: DemoSite, delay: number, request: IncomingMessage, response: ServerResponse) {
  const headers = request.headers as Record<string, string>
  const parsedRequest = new Response(new Uint8Array(await buffer(request)), {
    headers: { 'Content-Type': headers['content-type'] ?? '' },
  })
  const body = /form/.test(headers['content-type'] ?? '') ? await parsedRequest.formData() : await parsedRequest.text()
  const url = `http://${headers.host}${request.url}`
  const reply = await demo.handleRequest({ method: request.method ?? 'GET', url, headers, body })
  if (delay) await wait(delay * (0.5 + Math.random()))
  if (reply) sendResponse(response, reply.status, createDemoHeaders(getPath(request), reply.contentType), reply.body)
  else response.destroy()
}

const compressedBodies = new Map<string, Buffer>()

/** Compresses like a production server, so that the tests measure realistic sizes. */
function sendResponse(
  response: ServerResponse,
  status: number,
  headers: Record<string, string>,
  body: string | Uint8Array,
  isCacheable = false,
) {
  const acceptedEncodings = String(response.req.headers['accept-encoding'])
  const encoding = ['br', 'gzip'].find((name) => acceptedEncodings.includes(name))
  if (!encoding || body.length < 200) return void response.writeHead(status, headers).end(body)

  const key = isCacheable ? `${encoding} ${getHash(body)}` : ''
  const params = { [constants.BROTLI_PARAM_QUALITY]: isCacheable ? 11 : 4 }
  const compressedBody =
    compressedBodies.get(key) ?? (encoding === 'br' ? brotliCompressSync(body, { params }) : gzipSync(body))
  if (isCacheable) compressedBodies.set(key, compressedBody)
  response.writeHead(status, { ...headers, 'Content-Encoding': encoding, Vary: 'Accept-Encoding' }).end(compressedBody)
}

const getHash = (body: string | Uint8Array) => createHash('sha1').update(body).digest('base64')

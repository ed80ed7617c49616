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

export type Pages = (request: IncomingMessage, response: ServerResponse) => unknown

interface Options {
  port: number
  /** The deployment's settings script, served as /settings.js. */
  settings: string
  demo: DemoSite
  pages: Pages
  /** How long the demo site takes to answer on average, in milliseconds, as real services do. */
  delay?: number
}

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
}

/** The demo site's passwords are no secret, so other machines reach it only when asked for. */
export const HOST = process.env.HOST || '127.0.0.1'

/** Serves the pages of one deployment, with the demo site below /demo/. */
export function startServer(options: Options): Promise<Server> {
  const { port, settings, demo, pages, delay = Number(process.env.DELAY || 0) } = options
  async function answer(request: IncomingMessage, response: ServerResponse) {
    const path = pathOf(request)
    const outside = getOutsidePage(path) ?? readSocietyFormat(path)
    if (path.startsWith('/demo/')) await askDemo(demo, delay, request, response)
    // A browser asks for it beside a text file in a window of its own, which names no icon.
    else if (path === '/favicon.ico') send(response, 302, { Location: '/icon.svg' }, '')
    else if (path === '/settings.js') send(response, 200, { 'Content-Type': TYPES['.js']! }, readFileSync(settings))
    else if (outside) send(response, 200, { 'Content-Type': TYPES['.html']! }, outside)
    else await pages(request, response)
  }
  const server = createServer((request, response) => {
    answer(request, response).catch((error: unknown) => {
      console.error(error)
      send(response, 500, {}, 'The server could not answer this request.')
    })
  })
  return new Promise((resolve, reject) => server.once('error', reject).listen(port, HOST, () => resolve(server)))
}

export function builtPages(folder: string): Pages {
  return async (request, response) => {
    const path = pathOf(request)
    const file = join(folder, path.endsWith('/') ? `${path}index.html` : path)
    const content = await readFile(file).catch((error: NodeJS.ErrnoException) => error.code ?? '')
    if (content === 'EISDIR') return send(response, 301, { Location: `${path}/` }, '')
    if (typeof content === 'string') return send(response, 404, {}, 'There is no such page.')
    const headers = {
      'Content-Type': TYPES[extname(file)] ?? 'application/octet-stream',
      // The names of built files change with their content.
      'Cache-Control': path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache',
    }
    send(response, 200, headers, content, true)
  }
}

/** Always from the root and without a step upwards, whatever the request names as its target. */
function pathOf({ url = '/' }: IncomingMessage): string {
  const { pathname } = new URL(`http://localhost/${url.replace(/^\/+/, '')}`)
  return posix.normalize(pathname)
}

/** An uploaded page or drawing must not run with the app's session. A PDF cannot, and would not show in a sandbox. */
function demoHeaders(path: string, type: string): Record<string, string> {
  const isSandboxed = path.startsWith('/demo/files/') && type !== 'application/pdf'
  return {
    'Content-Type': type,
    'X-Content-Type-Options': 'nosniff',
    ...(isSandboxed && { 'Content-Security-Policy': 'sandbox' }),
  }
}

async function askDemo(demo: DemoSite, delay: number, request: IncomingMessage, response: ServerResponse) {
  const headers = request.headers as Record<string, string>
  const sent = new Response(new Uint8Array(await buffer(request)), {
    headers: { 'Content-Type': headers['content-type'] ?? '' },
  })
  const body = /form/.test(headers['content-type'] ?? '') ? await sent.formData() : await sent.text()
  const url = `http://${headers.host}${request.url}`
  const reply = await demo.handleRequest({ method: request.method ?? 'GET', url, headers, body })
  if (delay) await wait(delay * (0.5 + Math.random()))
  if (reply) send(response, reply.status, demoHeaders(pathOf(request), reply.contentType), reply.body)
  else response.destroy()
}

const squeezed = new Map<string, Buffer>()

/** Compresses as a real host would, so that what is measured here holds there. */
function send(
  response: ServerResponse,
  status: number,
  headers: Record<string, string>,
  body: string | Uint8Array,
  lasting = false,
) {
  const accepted = String(response.req.headers['accept-encoding'])
  const encoding = ['br', 'gzip'].find((name) => accepted.includes(name))
  if (!encoding || body.length < 200) return void response.writeHead(status, headers).end(body)

  const key = lasting ? `${encoding} ${hashOf(body)}` : ''
  const params = { [constants.BROTLI_PARAM_QUALITY]: lasting ? 11 : 4 }
  const packed = squeezed.get(key) ?? (encoding === 'br' ? brotliCompressSync(body, { params }) : gzipSync(body))
  if (lasting) squeezed.set(key, packed)
  response.writeHead(status, { ...headers, 'Content-Encoding': encoding, Vary: 'Accept-Encoding' }).end(packed)
}

const hashOf = (body: string | Uint8Array) => createHash('sha1').update(body).digest('base64')

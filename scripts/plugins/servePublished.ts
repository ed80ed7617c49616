import type { Plugin } from 'vite'
import { publishedFiles } from '../published.ts'

/** Lets the dev server answer at the addresses where a build puts the formats and the text tables. */
export function servePublished(): Plugin {
  return {
    name: 'serve-published',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const [, address = '', ending] = /^\/([^?]+\.(html|json))(\?|$)/.exec(request.url ?? '') ?? []
        const content = address && publishedFiles().get(address)
        if (!content) return next()
        const type = ending === 'html' ? 'text/html; charset=utf-8' : 'application/json'
        response.setHeader('Content-Type', type).end(content())
      })
    },
  }
}

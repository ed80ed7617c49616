import type { Plugin } from 'vite'
import { getPublishedFiles } from '../published.ts'

/** Serves the document formats and text tables during development, at the addresses where a build puts them. */
export function servePublished(): Plugin {
  return {
    name: 'serve-published',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const [, address = '', ending] = /^\/([^?]+\.(html|json))(\?|$)/.exec(request.url ?? '') ?? []
        const content = address && getPublishedFiles().get(address)
        if (!content) return next()
        const type = ending === 'html' ? 'text/html; charset=utf-8' : 'application/json'
        response.setHeader('Content-Type', type).end(content())
      })
    },
  }
}

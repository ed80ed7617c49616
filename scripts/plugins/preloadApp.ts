import { dirname, join } from 'node:path'
import { normalizePath, type HtmlTagDescriptor, type Plugin } from 'vite'
import { addressFrom, filesOf } from './filesOf.ts'

/**
 * A page's `main.ts` loads its `app.ts` only once the texts are there. Without a hint in the page's head the browser
 * would learn of that code one round trip later, which costs a slow phone half a second.
 */
export function preloadApp(): Plugin {
  return {
    name: 'preload-app',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle, filename, path }) {
        if (!bundle) return
        return filesOf(normalizePath(join(dirname(filename), 'app.ts')), bundle)
          .filter((file) => !html.includes(file))
          .map((file) => hint(addressFrom(path, file)))
      },
    },
  }
}

function hint(href: string): HtmlTagDescriptor {
  return { tag: 'link', attrs: { rel: 'modulepreload', crossorigin: true, href }, injectTo: 'head' }
}

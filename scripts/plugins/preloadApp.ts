import { dirname, join } from 'node:path'
import { normalizePath, type HtmlTagDescriptor, type Plugin } from 'vite'
import { getRelativeAddress, getRequiredScripts } from './requiredScripts.ts'

/**
 * Adds tags to the page's head that preload the scripts of the app. `main.ts` imports `app.ts` only after the texts
 * have loaded. Without these tags, the browser would request the scripts only then, which costs half a second on a slow
 * phone.
 */
export function preloadApp(): Plugin {
  return {
    name: 'preload-app',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle, filename, path }) {
        if (!bundle) return
        return getRequiredScripts(normalizePath(join(dirname(filename), 'app.ts')), bundle)
          .filter((file) => !html.includes(file))
          .map((file) => createPreloadTag(getRelativeAddress(path, file)))
      },
    },
  }
}

function createPreloadTag(href: string): HtmlTagDescriptor {
  return { tag: 'link', attrs: { rel: 'modulepreload', crossorigin: true, href }, injectTo: 'head' }
}

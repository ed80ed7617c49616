import { dirname, join, posix } from 'node:path'
import { normalizePath, type HtmlTagDescriptor, type Plugin, type Rolldown } from 'vite'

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
        const app = normalizePath(join(dirname(filename), 'app.ts'))
        const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
        const start = chunks.filter((chunk) => chunk.moduleIds.includes(app))
        return filesOf(start, chunks)
          .filter((file) => !html.includes(file))
          .map((file) => hint(posix.relative(posix.dirname(path), `/${file}`)))
      },
    },
  }
}

/** The scripts that must be there before these chunks can run. */
function filesOf(start: Rolldown.OutputChunk[], chunks: Rolldown.OutputChunk[]): string[] {
  const needed = new Set(start)
  for (const { imports } of needed) {
    for (const chunk of chunks) if (imports.includes(chunk.fileName)) needed.add(chunk)
  }
  return [...needed].map((chunk) => chunk.fileName)
}

function hint(href: string): HtmlTagDescriptor {
  return { tag: 'link', attrs: { rel: 'modulepreload', crossorigin: true, href }, injectTo: 'head' }
}

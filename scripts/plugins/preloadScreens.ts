import { normalizePath, type Plugin } from 'vite'
import { inRepo } from '../paths.ts'
import { addressFrom, filesOf } from './filesOf.ts'

const VIEWS = normalizePath(inRepo('src/admin/views.ts'))
const APP = normalizePath(inRepo('src/admin/app.ts'))

/** A line of views.ts: its route up to the first value, and the import of a `.vue` file. */
const VIEW = /^(\s*["'](\/[^"']*?)(?:\/:[^"']*)?["']:\s*\(\) =>\s*)(import\(["']([^"']+\.vue)["']\))/gm

/**
 * Has the administration page's head ask for the screen in the address together with the frame, a round trip sooner.
 * The server never sees the route, so the head holds a table of every screen's files. That weighs some kilobytes, so
 * the same table serves later moves between screens, in place of the one that the bundler would write into the frame.
 */
export function preloadScreens(): Plugin {
  const views = new Map<string, string>()
  let viewFiles = new Set<string | undefined>()
  return {
    name: 'preload-screens',
    apply: 'build',
    config: () => ({
      build: { modulePreload: { resolveDependencies: (file, needed) => (viewFiles.has(file) ? [] : needed) } },
    }),
    transform: {
      filter: { id: VIEWS },
      handler(code) {
        const hinted = code.replace(VIEW, (_, start: string, route: string, load: string, view: string) => {
          views.set(route, normalizePath(inRepo('src/admin', view)))
          return `${start}(preloadScreen(${JSON.stringify(route)}), ${load})`
        })
        return { code: hinted, map: null }
      },
    },
    generateBundle(_, bundle) {
      viewFiles = new Set([...views.values()].map((view) => filesOf(view, bundle)[0]))
    },
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle, path }) {
        if (!bundle || !views.size) return
        const frame = filesOf(APP, bundle)
        const ownFiles = (view: string) => filesOf(view, bundle).filter((file) => !frame.includes(file))
        const screens = [...views].map(([route, view]) => ({
          route,
          files: ownFiles(view).map((file) => addressFrom(path, file)),
        }))
        return [{ tag: 'script', children: headScript(screens), injectTo: 'head' }]
      },
    },
  }
}

function headScript(screens: { route: string; files: string[] }[]): string {
  const all = [...new Set(screens.flatMap(({ files }) => files))]
  const byRoute = Object.fromEntries(screens.map(({ route, files }) => [route, files.map((file) => all.indexOf(file))]))
  return `function preloadScreen(route) {
    const files = ${JSON.stringify(all)}, byRoute = ${JSON.stringify(byRoute)}
    while (route && !Object.hasOwn(byRoute, route)) route = route.replace(/\\/?[^/]*$/, '')
    for (const at of byRoute[route] ?? []) {
      const link = { rel: 'modulepreload', crossOrigin: '', href: files[at] }
      document.head.append(Object.assign(document.createElement('link'), link))
    }
  }
  preloadScreen(location.hash.slice(1).split('?')[0] || '/login')`.replace(/\n +/g, '\n')
}

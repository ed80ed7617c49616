import { normalizePath, type Plugin } from 'vite'
import { inRepo } from '../paths.ts'
import { addressFrom, filesOf } from './filesOf.ts'

const VIEWS = normalizePath(inRepo('src/admin/views.ts'))
const APP = normalizePath(inRepo('src/admin/app.ts'))

/** A line of views.ts: its route up to the first value, and the import of a `.vue` file. */
const VIEW = /^\s*["'](\/[^"']*?)(?:\/:[^"']*)?["']:\s*\(\) =>\s*import\(["']([^"']+\.vue)["']\)/gm

/** The screens on which people usually open the app. Each one named here makes every first screen a little heavier. */
const FIRST_SCREENS = [
  '/login',
  '/dashboard',
  '/complaint',
  '/complaint-dashboard',
  '/bill',
  '/payment',
  '/more-options',
  '/resident/user-dashboard',
]

type Screens = [route: string, files: string[]][]

/**
 * Has the administration page's head ask for the screen in the address together with the frame, a round trip sooner.
 * The server never sees the route, so the head holds a table of the first screens' files. The table of all the others
 * weighs some kilobytes and is a file of its own, which loads for any other address, or when a hand first moves.
 * Both serve the moves between screens, in place of the table that the bundler would write into the frame.
 */
export function preloadScreens(): Plugin {
  const views = new Map<string, string>()
  let viewFiles = new Set<string | undefined>()
  /** Its files are there before any screen asks for more, so the screens' tables leave them out. */
  let frame: string[] = []
  let head = ''
  return {
    name: 'preload-screens',
    apply: 'build',
    config: () => ({
      build: {
        modulePreload: {
          resolveDependencies: (file, needed) =>
            viewFiles.has(file) ? [] : needed.filter((one) => !frame.includes(one)),
        },
      },
    }),
    transform: {
      filter: { id: VIEWS },
      handler(code) {
        for (const [, route, view] of code.matchAll(VIEW)) views.set(route!, normalizePath(inRepo('src/admin', view!)))
      },
    },
    generateBundle(_, bundle) {
      if (!views.size) return
      viewFiles = new Set([...views.values()].map((view) => filesOf(view, bundle)[0]))
      frame = filesOf(APP, bundle)
      const ownFiles = (view: string) => filesOf(view, bundle).filter((file) => !frame.includes(file))
      const screens: Screens = [...views].map(([route, view]) => [route, ownFiles(view).map(fromPage)])
      const others = this.emitFile({ type: 'asset', name: 'screens.js', source: addScreens(screens) })
      const first = screens.filter(([route]) => FIRST_SCREENS.includes(route))
      head = headScript(first, fromPage(this.getFileName(others)))
    },
    transformIndexHtml: {
      order: 'post',
      handler: () => (head ? [{ tag: 'script', children: head, injectTo: 'head' }] : undefined),
    },
  }
}

const fromPage = (file: string) => addressFrom('/admin/index.html', file)

function addScreens(screens: Screens): string {
  const all = [...new Set(screens.flatMap(([, files]) => files))]
  const byRoute = Object.fromEntries(screens.map(([route, files]) => [route, files.map((file) => all.indexOf(file))]))
  return `knowScreens(${JSON.stringify(all)}, ${JSON.stringify(byRoute)})`
}

function headScript(first: Screens, others: string): string {
  return `{
    let files, byRoute, wanted = location.hash.slice(1).split('?')[0] || '/login', asked
    const add = (tag, given) => document.head.append(Object.assign(document.createElement(tag), given))
    const loadOthers = () => asked ||= (add('script', { src: ${JSON.stringify(others)} }), true)
    window.knowScreens = (...table) => ([files, byRoute] = table, preloadScreen(wanted))
    window.preloadScreen = (route) => {
      wanted = route
      while (route && !Object.hasOwn(byRoute, route)) route = route.replace(/\\/?[^/]*$/, '')
      if (!route) return void loadOthers()
      for (const at of byRoute[route].splice(0)) add('link', { rel: 'modulepreload', crossOrigin: '', href: files[at] })
    }
    for (const move of ['pointerdown', 'keydown']) addEventListener(move, loadOthers)
    addEventListener('pointermove', (move) => move.movementX && loadOthers())
    ${addScreens(first)}
  }`.replace(/\n +/g, '\n')
}

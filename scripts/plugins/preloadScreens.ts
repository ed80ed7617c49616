import { normalizePath, type Plugin } from 'vite'
import { getRepoPath } from '../paths.ts'
import { getRelativeAddress, getRequiredScripts } from './requiredScripts.ts'

const VIEWS_FILE = normalizePath(getRepoPath('src/admin/views.ts'))
const APP_FILE = normalizePath(getRepoPath('src/admin/app.ts'))

/** Matches a line of views.ts: the route up to its first parameter, and the imported `.vue` file. */
const VIEW_LINE = /^\s*["'](\/[^"']*?)(?:\/:[^"']*)?["']:\s*\(\) =>\s*import\(["']([^"']+\.vue)["']\)/gm

/** The screens with which people usually start. Keep this list short, because the page's head lists their files. */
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

type ScreenFiles = [route: string, files: string[]][]

/**
 * Preloads the scripts of the screen in the address while the frame is still loading.
 * The server doesn't know the route, because it is behind the `#`. So a script in the page's head contains a table of
 * the files of FIRST_SCREENS. The table of all screens has several kilobytes and is a separate file. It loads when
 * another screen is needed, or when the person first moves the mouse or presses something.
 * The tables also preload the next screen when the person changes to it. So the bundler's own table is not needed.
 */
export function preloadScreens(): Plugin {
  const viewsByRoute = new Map<string, string>()
  let viewScripts = new Set<string | undefined>()
  /** The tables leave these scripts out, because they are already loaded before any screen. */
  let frameScripts: string[] = []
  let headScript = ''
  return {
    name: 'preload-screens',
    apply: 'build',
    config: () => ({
      build: {
        modulePreload: {
          resolveDependencies: (file, required) =>
            viewScripts.has(file) ? [] : required.filter((script) => !frameScripts.includes(script)),
        },
      },
    }),
    transform: {
      filter: { id: VIEWS_FILE },
      handler(code) {
        for (const [, route, view] of code.matchAll(VIEW_LINE))
          viewsByRoute.set(route!, normalizePath(getRepoPath('src/admin', view!)))
      },
    },
    generateBundle(_, bundle) {
      if (!viewsByRoute.size) return
      viewScripts = new Set([...viewsByRoute.values()].map((view) => getRequiredScripts(view, bundle)[0]))
      frameScripts = getRequiredScripts(APP_FILE, bundle)
      const getOwnScripts = (view: string) =>
        getRequiredScripts(view, bundle).filter((file) => !frameScripts.includes(file))
      const screens: ScreenFiles = [...viewsByRoute].map(([route, view]) => [
        route,
        getOwnScripts(view).map(getAddressFromPage),
      ])
      const allScreensFile = this.emitFile({ type: 'asset', name: 'screens.js', source: createTableCall(screens) })
      const firstScreens = screens.filter(([route]) => FIRST_SCREENS.includes(route))
      headScript = createHeadScript(firstScreens, getAddressFromPage(this.getFileName(allScreensFile)))
    },
    transformIndexHtml: {
      order: 'post',
      handler: () => (headScript ? [{ tag: 'script', children: headScript, injectTo: 'head' }] : undefined),
    },
  }
}

const getAddressFromPage = (file: string) => getRelativeAddress('/admin/index.html', file)

function createTableCall(screens: ScreenFiles): string {
  const allFiles = [...new Set(screens.flatMap(([, files]) => files))]
  const fileIndexesByRoute = Object.fromEntries(
    screens.map(([route, files]) => [route, files.map((file) => allFiles.indexOf(file))]),
  )
  return `setScreenTable(${JSON.stringify(allFiles)}, ${JSON.stringify(fileIndexesByRoute)})`
}

function createHeadScript(firstScreens: ScreenFiles, allScreensAddress: string): string {
  return `{
    let files, indexesByRoute, wantedRoute = location.hash.slice(1).split('?')[0] || '/login', isTableRequested
    const addElement = (tag, attributes) => document.head.append(Object.assign(document.createElement(tag), attributes))
    const loadAllScreens = () => isTableRequested ||= (addElement('script', { src: ${JSON.stringify(allScreensAddress)} }), true)
    window.setScreenTable = (...table) => ([files, indexesByRoute] = table, preloadScreen(wantedRoute))
    window.preloadScreen = (route) => {
      wantedRoute = route
      while (route && !Object.hasOwn(indexesByRoute, route)) route = route.replace(/\\/?[^/]*$/, '')
      if (!route) return void loadAllScreens()
      for (const index of indexesByRoute[route].splice(0)) addElement('link', { rel: 'modulepreload', crossOrigin: '', href: files[index] })
    }
    for (const type of ['pointerdown', 'keydown']) addEventListener(type, loadAllScreens)
    addEventListener('pointermove', (event) => event.movementX && loadAllScreens())
    ${createTableCall(firstScreens)}
  }`.replace(/\n +/g, '\n')
}

import type { Call, Routes } from './route'

type RequestTarget = Pick<Call, 'method' | 'path'>

const routePatterns = new Map<string, RegExp>()

function getRoutePattern(route: string): RegExp {
  if (!routePatterns.has(route)) {
    const source = route.replace(/:(\w+)/g, '(?<$1>[^/]*)').replace(/\*$/, '(?<rest>.*)')
    routePatterns.set(route, new RegExp(`^${source}/?$`))
  }
  return routePatterns.get(route)!
}

/** The values of a route's `:names` in a call; undefined when the route is not the call's. */
export function matchRoute(route: string, { method, path }: RequestTarget): Call['params'] | undefined {
  const found = getRoutePattern(route).exec(`${method} ${path}`)
  if (!found) return undefined
  return Object.fromEntries(
    Object.entries(found.groups ?? {}).map(([name, value]) => [name, decodeURIComponent(value)]),
  )
}

/** Several tables as one. Spreading them would let a route that is declared twice hide its twin. */
export function joinRouteTables(tables: Record<string, Routes>): Routes {
  const tableNames = new Map<string, string>()
  for (const [name, table] of Object.entries(tables)) {
    for (const route of Object.keys(table)) {
      const routeWithoutNames = route.replace(/:\w+/g, ':')
      if (tableNames.has(routeWithoutNames)) throw new Error(`${route} is declared twice: in ${tableNames.get(routeWithoutNames)} and in ${name}.`)
      tableNames.set(routeWithoutNames, name)
    }
  }
  return Object.assign({}, ...Object.values(tables))
}

/** Finds a call's handler. Of the routes that fit, the most literal one wins: "form/type/all" over "form/type/:id". */
export function createRouteFinder(tables: Record<string, Routes>) {
  const countPlaceholders = (route: string) => route.split(/[:*]/).length
  const routes = Object.entries(joinRouteTables(tables)).sort(([one], [other]) => countPlaceholders(one) - countPlaceholders(other))
  return (call: RequestTarget) => {
    for (const [route, handler] of routes) {
      const params = matchRoute(route, call)
      if (params) return { handler, params }
    }
  }
}

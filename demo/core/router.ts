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

/** Returns the path parameters if the request belongs to the route, otherwise undefined. */
export function matchRoute(route: string, { method, path }: RequestTarget): Call['params'] | undefined {
  const match = getRoutePattern(route).exec(`${method} ${path}`)
  if (!match) return undefined
  return Object.fromEntries(
    Object.entries(match.groups ?? {}).map(([name, value]) => [name, decodeURIComponent(value)]),
  )
}

/** Merges route tables. Unlike a plain spread, it throws an error if two tables declare the same route. */
export function joinRouteTables(tables: Record<string, Routes>): Routes {
  const tableNames = new Map<string, string>()
  for (const [name, table] of Object.entries(tables)) {
    for (const route of Object.keys(table)) {
      const routeWithoutNames = route.replace(/:\w+/g, ':')
      if (tableNames.has(routeWithoutNames))
        throw new Error(`${route} is declared twice: in ${tableNames.get(routeWithoutNames)} and in ${name}.`)
      tableNames.set(routeWithoutNames, name)
    }
  }
  return Object.assign({}, ...Object.values(tables))
}

/** If several routes match, the one with the fewest placeholders wins: "form/type/all" before "form/type/:id". */
export function createRouteFinder(tables: Record<string, Routes>) {
  const countPlaceholders = (route: string) => route.split(/[:*]/).length
  const routes = Object.entries(joinRouteTables(tables)).sort(
    ([one], [other]) => countPlaceholders(one) - countPlaceholders(other),
  )
  return (call: RequestTarget) => {
    for (const [route, handler] of routes) {
      const params = matchRoute(route, call)
      if (params) return { handler, params }
    }
  }
}

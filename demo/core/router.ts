import type { Call, Routes } from './route'

type Address = Pick<Call, 'method' | 'path'>

const patterns = new Map<string, RegExp>()

function patternOf(route: string): RegExp {
  if (!patterns.has(route)) {
    const source = route.replace(/:(\w+)/g, '(?<$1>[^/]*)').replace(/\*$/, '(?<rest>.*)')
    patterns.set(route, new RegExp(`^${source}/?$`))
  }
  return patterns.get(route)!
}

/** The values of a route's `:names` in a call; undefined when the route is not the call's. */
export function match(route: string, { method, path }: Address): Call['params'] | undefined {
  const found = patternOf(route).exec(`${method} ${path}`)
  if (!found) return undefined
  return Object.fromEntries(
    Object.entries(found.groups ?? {}).map(([name, value]) => [name, decodeURIComponent(value)]),
  )
}

/** Several tables as one. Spreading them would let a route that is declared twice hide its twin. */
export function joined(tables: Record<string, Routes>): Routes {
  const owners = new Map<string, string>()
  for (const [name, table] of Object.entries(tables)) {
    for (const route of Object.keys(table)) {
      const shape = route.replace(/:\w+/g, ':')
      if (owners.has(shape)) throw new Error(`${route} is declared twice: in ${owners.get(shape)} and in ${name}.`)
      owners.set(shape, name)
    }
  }
  return Object.assign({}, ...Object.values(tables))
}

/** Finds a call's handler. Of the routes that fit, the most literal one wins: "form/type/all" over "form/type/:id". */
export function router(tables: Record<string, Routes>) {
  const blanks = (route: string) => route.split(/[:*]/).length
  const routes = Object.entries(joined(tables)).sort(([one], [other]) => blanks(one) - blanks(other))
  return (call: Address) => {
    for (const [route, handler] of routes) {
      const params = match(route, call)
      if (params) return { handler, params }
    }
  }
}

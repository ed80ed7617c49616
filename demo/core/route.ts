import type { SOCIETIES, User } from '../accounts/people'

/** What a caller may have put into a body. Handlers read it as loosely as the services do. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- see above
export type Loose = Record<string, any>

/** A request as the demo site understands it, and as tests find it in `requests`. */
export interface Call {
  method: string
  /** The service and the path below its base: "main/login", "ppm/v3/workorder". */
  path: string
  query: Record<string, string>
  /** JSON or a form alike. A field named "list[]" arrives as `list`. */
  body: Loose
  headers: Record<string, string>
  /** The values of the route's `:names`. */
  params: Record<string, string>
  /** Whose session came with it. Only an `open` route is called without one. */
  user: User
}

/** Everything that the demo site knows. Each area declares its share beside its sample records; site.ts fills it. */
export interface Site {
  societies: typeof SOCIETIES
  users: User[]
}

/** What it returns is sent as JSON, unless it is a `Reply`. */
export type Handler = ((call: Call, site: Site) => unknown) & { open?: boolean }

/** Handlers by method and path: `'GET main/society/:id'`. A last `*` takes the rest, as `params.rest`. */
export type Routes = Record<string, Handler>

export class Reply {
  constructor(
    readonly status: number,
    readonly body: string | Uint8Array,
    readonly type = 'application/json',
  ) {}
}

/** A route that needs no session. */
export const open = (handler: Handler): Handler => Object.assign(handler, { open: true })

/** On the maintenance side a write's message becomes a toast: give one only where a person should read it. */
export const success = <T>(data?: T, message?: string) => ({ status: 'success', message, data })

export const refusal = (message: string) => ({ status: 'error', message })

export const httpError = (status: number, body: unknown = {}) => new Reply(status, JSON.stringify(body))

/** The page of rows that `page_no` and `per_page` ask for. */
export function paged<T>(rows: readonly T[], { query }: Call, size = 10) {
  const [page_no, per_page] = [Number(query.page_no) || 1, Number(query.per_page) || size]
  const metadata = { page_no, per_page, count: rows.length, total_page: Math.ceil(rows.length / per_page) }
  return { ...success(rows.slice((page_no - 1) * per_page, page_no * per_page)), metadata }
}

/** The values of a route's `:names` in a call; undefined when the route is not the call's. */
export function match(route: string, { method, path }: Pick<Call, 'method' | 'path'>): Call['params'] | undefined {
  const pattern = route.replace(/:(\w+)/g, '(?<$1>[^/]*)').replace(/\*$/, '(?<rest>.*)')
  const found = new RegExp(`^${pattern}/?$`).exec(`${method} ${path}`)
  if (!found) return undefined
  return Object.fromEntries(
    Object.entries(found.groups ?? {}).map(([name, value]) => [name, decodeURIComponent(value)]),
  )
}

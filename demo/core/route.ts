import type { SiteId } from '@/common/session/sessionRecord'
import type { SOCIETIES, User } from '../accounts/people'

/** What a caller may have put into a body. Handlers read it as loosely as the services do. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- see above
export type AnyRecord = Record<string, any>

/** A request as the demo site understands it, and as tests find it in `requests`. */
export interface Call {
  method: string
  /** The service and the path below its base: "main/login", "ppm/v3/workorder". */
  path: string
  /** Texts. A key that is repeated, or named "list[]", arrives as a list of them under its plain name. */
  query: AnyRecord
  /** JSON or a form alike. A field named "list[]" arrives as `list`. */
  body: AnyRecord
  headers: Record<string, string>
  /** The values of the route's `:names`. */
  params: Record<string, string>
  /** Whose session came with it. Only an `open` route is called without one. */
  user: User
}

/** The records that many areas work on; site.ts fills them. An area keeps its own in a `share`. */
export interface Site {
  /** Whose records these are. */
  societyId: SiteId
  societies: typeof SOCIETIES
  users: User[]
}

/** What it returns is sent as JSON, unless it is a `Reply`. */
export type Handler = ((call: Call, site: Site) => unknown) & { isPublic?: boolean }

/** Handlers by method and path: `'GET main/society/:id'`. A last `*` takes the rest, as `params.rest`. */
export type Routes = Record<string, Handler>

export class Reply {
  constructor(
    readonly status: number,
    readonly body: string | Uint8Array,
    readonly contentType = 'application/json',
  ) {}
}

/** A route that needs no session. */
export const publicHandler = (handler: Handler): Handler => Object.assign(handler, { isPublic: true })

/** The services word nearly every write, whether or not a person should read it. Give the message here too. */
export const success = <T>(data?: T, message?: string) => ({ status: 'success', message, data })

export const refusal = (message: string) => ({ status: 'error', message })

export const httpError = (status: number, body: unknown = {}) => new Reply(status, JSON.stringify(body))

/** A write that the demo site keeps nothing of, such as sending a reminder. */
export const acknowledge =
  (message: string): Handler =>
  () =>
    success(undefined, message)

/**
 * Makes the handlers that work on one record, and refuse a call that finds none:
 *
 *     const onVisit = onRecord('visit', ({ params }, site) => findById(visits(site), params.id))
 *     'GET visitor/:id': onVisit((visit) => success(visit))
 */
export const withRecord =
  <Row>(name: string, find: (call: Call, site: Site) => Row | undefined) =>
  (handle: (row: Row, call: Call, site: Site) => unknown): Handler =>
  (call, site) => {
    const row = find(call, site)
    return row ? handle(row, call, site) : refusal(`There is no such ${name}.`)
  }

export const textReply = (text: string) => new Reply(200, text, 'text/plain; charset=utf-8')

/** An export. The first record's field names are its headings. */
export function csvReply(rows: readonly object[]): Reply {
  const toCsvLine = (cells: unknown[]) =>
    `${cells.map((cell) => `"${String(cell ?? '').replaceAll('"', '""')}"`).join(',')}\r\n`
  const lines = [Object.keys(rows[0] ?? {}), ...rows.map((row) => Object.values(row))]
  return new Reply(200, lines.map(toCsvLine).join(''), 'text/csv; charset=utf-8')
}

/** Takes a spreadsheet without reading it. To show a refusal, a file with "error" in its name is answered with `lines`. */
export const sheetImport =
  (errorLines = ['Row 3: there is no unit Z-999.', 'Row 7: a value is missing.']): Handler =>
  ({ body }) => {
    const file = Object.values(body).find((value) => typeof value?.arrayBuffer === 'function')
    if (!file) return refusal('The file is missing.')
    if (/error/i.test(file.name)) return { ...refusal('The file could not be imported.'), data: errorLines }
    return success(undefined, 'The file has been imported.')
  }

/** All that a call names, whether in its query, its body or its path. */
export const getParameters = ({ query, body, params }: Call): AnyRecord => ({ ...query, ...body, ...params })

/** The page that a call asks for, under any of the names that the services use; 0 for what it does not name. */
export function getRequestedPage(call: Call) {
  const { page_no, pageNo, page, per_page, perPage } = getParameters(call)
  return { page: Number(page_no ?? pageNo ?? page) || 0, size: Number(per_page ?? perPage) || 0 }
}

/** The page of rows that a call asks for, or else the first. */
export function pagedReply<T>(rows: readonly T[], call: Call, defaultSize = 10) {
  const requested = getRequestedPage(call)
  const [page_no, per_page] = [requested.page || 1, requested.size || defaultSize]
  const metadata = { page_no, per_page, count: rows.length, total_page: Math.ceil(rows.length / per_page) }
  return { status: 'success', data: rows.slice((page_no - 1) * per_page, page_no * per_page), metadata }
}

import type { SiteId } from '@/common/session/sessionRecord'
import type { SOCIETIES, User } from '../accounts/people'

/** A record with any fields, such as the body of a request. The services don't check types either. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- see above
export type AnyRecord = Record<string, any>

/** A parsed request, as tests find it in `demo.requests`. */
export interface Call {
  method: string
  /** The name of the service and the path below it: "main/login", "ppm/v3/workorder". */
  path: string
  /** The values are texts. A repeated key, or one that is named "list[]", becomes an array under the plain name. */
  query: AnyRecord
  /** The fields of a JSON body or of a form. A form's field "list[]" becomes an array named `list`. */
  body: AnyRecord
  headers: Record<string, string>
  /** The parts of the path that the route declares with a colon, such as `:id`. */
  params: Record<string, string>
  /** The user whose session was sent. It is missing only in calls of a `publicHandler`. */
  user: User
}

/** The records that several folders use. site.ts creates them. A folder creates its own records with `perSite`. */
export interface Site {
  /** The society to which these records belong. */
  societyId: SiteId
  societies: typeof SOCIETIES
  users: User[]
}

/** Returns the body of the reply, which is sent as JSON, or a complete `Reply`. */
export type Handler = ((call: Call, site: Site) => unknown) & { isPublic?: boolean }

/** Handlers by method and path: `'GET main/society/:id'`. A `*` at the end matches any rest, as `params.rest`. */
export type Routes = Record<string, Handler>

export class Reply {
  constructor(
    readonly status: number,
    readonly body: string | Uint8Array,
    readonly contentType = 'application/json',
  ) {}
}

/** Marks a handler that can be called without a session. */
export const publicHandler = (handler: Handler): Handler => Object.assign(handler, { isPublic: true })

/** In the reply to a write, always pass a message. The services send one too, even if no screen shows it. */
export const success = <T>(data?: T, message?: string) => ({ status: 'success', message, data })

export const refusal = (message: string) => ({ status: 'error', message })

export const httpError = (status: number, body: unknown = {}) => new Reply(status, JSON.stringify(body))

/** For a write that changes no record of the demo site, such as sending a reminder. It always succeeds. */
export const acknowledge =
  (message: string): Handler =>
  () =>
    success(undefined, message)

/**
 * Creates handlers that need one record. If the record is not found, they refuse the request.
 *
 *     const withVisit = withRecord('visit', ({ params }, site) => findById(visits(site), params.id))
 *     'GET visitor/:id': withVisit((visit) => success(visit))
 */
export const withRecord =
  <Row>(name: string, find: (call: Call, site: Site) => Row | undefined) =>
  (handle: (row: Row, call: Call, site: Site) => unknown): Handler =>
  (call, site) => {
    const row = find(call, site)
    return row ? handle(row, call, site) : refusal(`There is no such ${name}.`)
  }

export const textReply = (text: string) => new Reply(200, text, 'text/plain; charset=utf-8')

/** The names of the first row's fields become the column headings. */
export function csvReply(rows: readonly object[]): Reply {
  const toCsvLine = (cells: unknown[]) =>
    `${cells.map((cell) => `"${String(cell ?? '').replaceAll('"', '""')}"`).join(',')}\r\n`
  const lines = [Object.keys(rows[0] ?? {}), ...rows.map((row) => Object.values(row))]
  return new Reply(200, lines.map(toCsvLine).join(''), 'text/csv; charset=utf-8')
}

/**
 * Accepts any spreadsheet without reading it. To test a refusal, use a file with "error" in its name. The reply then
 * contains `errorLines`.
 */
export const acceptSheetImport =
  (errorLines = ['Row 3: there is no unit Z-999.', 'Row 7: a value is missing.']): Handler =>
  ({ body }) => {
    const file = Object.values(body).find((value) => typeof value?.arrayBuffer === 'function')
    if (!file) return refusal('The file is missing.')
    if (/error/i.test(file.name)) return { ...refusal('The file could not be imported.'), data: errorLines }
    return success(undefined, 'The file has been imported.')
  }

/** All parameters of a request: from the query, the body and the path. */
export const getParameters = ({ query, body, params }: Call): AnyRecord => ({ ...query, ...body, ...params })

/** The page number and size that a request asks for. The services use several names for them. 0 means: not given. */
export function getRequestedPage(call: Call) {
  const { page_no, pageNo, page, per_page, perPage } = getParameters(call)
  return { page: Number(page_no ?? pageNo ?? page) || 0, size: Number(per_page ?? perPage) || 0 }
}

/** Returns the requested page of the rows, or the first page if the request names none. */
export function pagedReply<T>(rows: readonly T[], call: Call, defaultSize = 10) {
  const requested = getRequestedPage(call)
  const [page_no, per_page] = [requested.page || 1, requested.size || defaultSize]
  const metadata = { page_no, per_page, count: rows.length, total_page: Math.ceil(rows.length / per_page) }
  return { status: 'success', data: rows.slice((page_no - 1) * per_page, page_no * per_page), metadata }
}

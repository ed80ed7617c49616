/** What most calls answer. Some answer a bare list or record instead. */
export interface ApiReply<T = unknown> {
  status?: 'success' | 'error' | 'warning' | 'info' | 'multipleLogin'
  /** Shown to the person as it stands. */
  message?: string
  data?: T
  metadata?: Metadata
}

export interface Metadata {
  count?: number
  totalCount?: number
  page_no?: number
  per_page?: number
  total_page?: number
  [other: string]: unknown
}

export const isSuccess = (reply: unknown) => (reply as ApiReply | undefined)?.status === 'success'

/** For the calls that leave `status` out when all went well. */
export const isNoError = (reply: unknown) => (reply as ApiReply | undefined)?.status !== 'error'

export function messageOf(reply: unknown): string | undefined {
  const message = (reply as ApiReply | undefined)?.message
  return typeof message === 'string' && message.trim() ? message : undefined
}

/**
 * The rows of a list reply and, where it tells, how many there are on all pages. The services answer bare lists,
 * `objects` with `count`, `data` with `metadata` or `total`, and records with numbered keys.
 */
export function rowsOf<Row>(reply: unknown): { rows: Row[]; count?: number } {
  if (Array.isArray(reply)) return { rows: reply }
  if (!reply || typeof reply !== 'object') return { rows: [] }

  const body = reply as ApiReply & { objects?: unknown; count?: unknown; total?: unknown }
  const list = body.objects ?? body.data
  const numbered = Object.entries(body).flatMap(([key, row]) => (/^\d+$/.test(key) ? [row as Row] : []))
  const { rows, count } = list === undefined ? { rows: numbered, count: undefined } : rowsOf<Row>(list)
  const told = body.metadata?.totalCount ?? body.metadata?.count ?? body.count ?? body.total ?? count
  return { rows, count: told == null ? undefined : Number(told) }
}

import { toRaw } from 'vue'
import { containsList, parseListReply, type ApiReply, type Metadata } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'

/**
 * A list that the service hands out page by page. A screen holds it as a part:
 * `readonly pages = this.has(new Pages<Row, Search>((search, page, size) => …))`.
 */
export class Pages<Row, Search = void> extends Controller {
  rows: Row[] = []
  /** The last page that arrived; 0 before the first. */
  page = 0
  /** How many rows there are on all pages, where the service tells. */
  count?: number
  hasMore = false
  /** Why the last request brought no list. */
  reason?: string
  /** Of the last reply, for the totals that some services send along. */
  metadata?: Metadata
  /** How many rows a page has: as many as are asked for, until the service shows otherwise. */
  size: number
  requestedSize: number
  /** `all`: every page is on view, and each was asked for with so many rows. */
  private lastRequest?: { search: Search; page: number; all?: number }
  private isNewSearch = false
  private removedRowCount = 0

  constructor(
    private readonly requestPage: (search: Search, page: number, size: number) => Promise<unknown>,
    /** `append`: each page goes below the last, for scrolling and "Load more". `endless`: a short page is not the last. */
    private readonly options: { size?: number; append?: boolean; endless?: boolean; key?: (row: Row) => unknown } = {},
  ) {
    super()
    this.size = this.requestedSize = options.size ?? 10
  }

  get failed(): boolean {
    return this.reason !== undefined
  }

  get isAppending(): boolean {
    return Boolean(this.options.append)
  }

  /** A new search starts on the first page and replaces one that is still out. */
  search(search: Search): Promise<void> {
    this.isNewSearch = true
    this.removedRowCount = 0
    return this.fetch(search, 1)
  }

  /** Drops the rows at once, as when the next search has other columns. */
  clear(): void {
    this.cancelPending('page')
    this.reason = this.lastRequest = undefined
    this.removeRows()
  }

  async goTo(page: number): Promise<void> {
    if (this.lastRequest) await this.fetch(this.lastRequest.search, page)
  }

  /** Another page size starts on the first page, since the present one may lie beyond the new end. */
  changePageSize(size: number): Promise<void> {
    this.size = this.requestedSize = size
    return this.goTo(1)
  }

  /** The next page; after a failure, the page that failed. */
  async showMore(): Promise<void> {
    const next = Math.max(1, this.page + 1 - Math.ceil(this.removedRowCount / this.size))
    if (this.loading) return
    if (this.lastRequest?.all) return this.reload()
    await this.goTo(this.failed ? (this.lastRequest?.page ?? 1) : next)
  }

  /**
   * Call this when a loaded row no longer matches the search. The service's later rows have then moved up, one of them
   * onto a page that is loaded already, so `more` steps back to fetch it. Only for a list that appends and has a `key`,
   * which keeps a row from coming twice.
   */
  noteRemovedRow(): void {
    this.removedRowCount++
  }

  async reload(): Promise<void> {
    this.removedRowCount = 0
    await (this.lastRequest?.all ? this.loadAll() : this.goTo(this.options.append ? 1 : (this.lastRequest?.page ?? 1)))
    // The last row of the last page has gone.
    if (!this.rows.length && this.page > 1) await this.goTo(this.page - 1)
  }

  override reloadShownData(): void {
    void this.reload()
  }

  /** The row as the service has it now; see `current` in `common/http`. */
  async loadCurrentVersion(row: Row): Promise<Row> {
    const { search, all } = this.lastRequest!
    const place = this.rows.findIndex((other) => toRaw(other) === toRaw(row))
    const page = all || this.isAppending ? Math.max(1, Math.ceil((place + 1) / (all ?? this.size))) : this.page
    const { findCurrentVersionNear } = await import('@/common/http/current')
    return findCurrentVersionNear(
      row,
      page,
      (near) => this.requestPage(search, near, all ?? this.requestedSize),
      this.options.key,
    )
  }

  /** Puts the rows of all pages on one, until the next search. Undefined when any page failed: the old rows stay. */
  async loadAll(): Promise<Row[] | undefined> {
    if (!this.lastRequest) return undefined
    const asked = Math.max(this.count ?? 0, this.requestedSize)
    const { search } = (this.lastRequest = { ...this.lastRequest, all: asked })
    let rows: Row[] = []
    let last: Page<Row> | undefined
    for (let page = 1; !last || last.hasMore; page++) {
      // A service that hands out less than was asked for counts its later pages by its own size.
      const size: number = last?.size ?? asked
      const reply = await this.requestRows(search, page, size)
      if (!reply) return undefined
      const next: Page<Row> = parsePage<Row>(reply, page, size)
      // A service that ignores the page number would hand out the same rows for ever.
      if (last && JSON.stringify(next.rows) === JSON.stringify(last.rows)) break
      rows = rows.concat(next.rows)
      last = next
    }
    this.lastRequest.all = last.size
    return Object.assign(this, { rows, page: 1, count: rows.length, hasMore: false, metadata: last.metadata }).rows
  }

  private async fetch(search: Search, page: number): Promise<void> {
    this.lastRequest = { search, page }
    const reply = await this.requestRows(search, page, this.requestedSize)
    if (!reply) return
    const { rows, hasMore, ...told } = parsePage<Row>(
      reply,
      page,
      page > 1 ? this.size : this.requestedSize,
      this.count,
    )
    this.rows =
      this.options.append && (page > 1 || this.removedRowCount) ? [...this.rows, ...this.getNewRows(rows)] : rows
    Object.assign(this, told, { page, removedRowCount: 0, hasMore: this.options.endless ?? hasMore })
  }

  private async requestRows(search: Search, page: number, size: number): Promise<unknown> {
    const outcome = await this.replyOrReason('page', this.requestPage(search, page, size), containsList)
    if (!outcome) return undefined
    this.reason = outcome.reason
    if (outcome.reply) this.isNewSearch = false
    // The rows of the last search are no answer to a new one. A reload that fails leaves what is there.
    if (this.isNewSearch) this.removeRows()
    return outcome.reply
  }

  private removeRows(): void {
    Object.assign(this, { rows: [], page: 0, count: undefined, metadata: undefined, hasMore: false })
  }

  private getNewRows(rows: Row[]): Row[] {
    const { key } = this.options
    if (!key) return rows
    const seen = new Set(this.rows.map(key))
    return rows.filter((row) => !seen.has(key(row)))
  }
}

interface Page<Row> {
  rows: Row[]
  count?: number
  metadata?: Metadata
  size: number
  hasMore: boolean
}

function parsePage<Row>(reply: unknown, page: number, expectedSize: number, knownCount?: number): Page<Row> {
  const { rows, count: told } = parseListReply<Row>(reply)
  // Some services count only on the first page, and answer 0 on the others.
  const count = told === 0 && rows.length ? (page > 1 ? knownCount : undefined) : told
  const { metadata, per_page } = reply as ApiReply & Metadata
  // The service may use another page size than was asked for. A first page that is partial or too long reveals it.
  const showsSize = page === 1 && count !== undefined && (rows.length < count || rows.length > expectedSize)
  const size = Number(metadata?.per_page ?? per_page) || (showsSize && rows.length) || expectedSize
  const lastPage = metadata?.total_page ?? (count === undefined ? undefined : count / size)
  const hasMore = lastPage === undefined ? rows.length >= size : rows.length > 0 && page < lastPage
  return { rows, count, metadata, size, hasMore }
}

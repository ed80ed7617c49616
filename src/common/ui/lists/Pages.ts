import { toRaw } from 'vue'
import { isList, rowsOf, type ApiReply, type Metadata } from '@/common/http/reply'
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
  askedSize: number
  /** `all`: every page is on view, and each was asked for with so many rows. */
  private asked?: { search: Search; page: number; all?: number }
  private isNewSearch = false
  private rowsLeft = 0

  constructor(
    private readonly load: (search: Search, page: number, size: number) => Promise<unknown>,
    /** `append`: each page goes below the last, for scrolling and "Load more". `endless`: a short page is not the last. */
    private readonly options: { size?: number; append?: boolean; endless?: boolean; key?: (row: Row) => unknown } = {},
  ) {
    super()
    this.size = this.askedSize = options.size ?? 10
  }

  get failed(): boolean {
    return this.reason !== undefined
  }

  get appends(): boolean {
    return Boolean(this.options.append)
  }

  /** A new search starts on the first page and replaces one that is still out. */
  search(search: Search): Promise<void> {
    this.isNewSearch = true
    this.rowsLeft = 0
    return this.fetch(search, 1)
  }

  /** Drops the rows at once, as when the next search has other columns. */
  clear(): void {
    this.forget('page')
    this.reason = this.asked = undefined
    this.dropRows()
  }

  async goTo(page: number): Promise<void> {
    if (this.asked) await this.fetch(this.asked.search, page)
  }

  /** Another page size starts on the first page, since the present one may lie beyond the new end. */
  resize(size: number): Promise<void> {
    this.size = this.askedSize = size
    return this.goTo(1)
  }

  /** The next page; after a failure, the page that failed. */
  async more(): Promise<void> {
    const next = Math.max(1, this.page + 1 - Math.ceil(this.rowsLeft / this.size))
    if (this.loading) return
    if (this.asked?.all) return this.reload()
    await this.goTo(this.failed ? (this.asked?.page ?? 1) : next)
  }

  /**
   * Call this when a loaded row no longer matches the search. The service's later rows have then moved up, one of them
   * onto a page that is loaded already, so `more` steps back to fetch it. Only for a list that appends and has a `key`,
   * which keeps a row from coming twice.
   */
  rowLeft(): void {
    this.rowsLeft++
  }

  async reload(): Promise<void> {
    this.rowsLeft = 0
    await (this.asked?.all ? this.all() : this.goTo(this.options.append ? 1 : (this.asked?.page ?? 1)))
    // The last row of the last page has gone.
    if (!this.rows.length && this.page > 1) await this.goTo(this.page - 1)
  }

  override readAgain(): void {
    void this.reload()
  }

  /** The row as the service has it now; see `current` in `common/http`. */
  async current(row: Row): Promise<Row> {
    const { search, all } = this.asked!
    const place = this.rows.findIndex((other) => toRaw(other) === toRaw(row))
    const page = all || this.appends ? Math.max(1, Math.ceil((place + 1) / (all ?? this.size))) : this.page
    const { currentNear } = await import('@/common/http/current')
    return currentNear(row, page, (near) => this.load(search, near, all ?? this.askedSize), this.options.key)
  }

  /** Puts the rows of all pages on one, until the next search. Undefined when any page failed: the old rows stay. */
  async all(): Promise<Row[] | undefined> {
    if (!this.asked) return undefined
    const asked = Math.max(this.count ?? 0, this.askedSize)
    const { search } = (this.asked = { ...this.asked, all: asked })
    let rows: Row[] = []
    let last: Page<Row> | undefined
    for (let page = 1; !last || last.hasMore; page++) {
      // A service that hands out less than was asked for counts its later pages by its own size.
      const size: number = last?.size ?? asked
      const reply = await this.ask(search, page, size)
      if (!reply) return undefined
      const next: Page<Row> = pageOf<Row>(reply, page, size)
      // A service that ignores the page number would hand out the same rows for ever.
      if (last && JSON.stringify(next.rows) === JSON.stringify(last.rows)) break
      rows = rows.concat(next.rows)
      last = next
    }
    this.asked.all = last.size
    return Object.assign(this, { rows, page: 1, count: rows.length, hasMore: false, metadata: last.metadata }).rows
  }

  private async fetch(search: Search, page: number): Promise<void> {
    this.asked = { search, page }
    const reply = await this.ask(search, page, this.askedSize)
    if (!reply) return
    const { rows, hasMore, ...told } = pageOf<Row>(reply, page, page > 1 ? this.size : this.askedSize, this.count)
    this.rows = this.options.append && (page > 1 || this.rowsLeft) ? [...this.rows, ...this.unseen(rows)] : rows
    Object.assign(this, told, { page, rowsLeft: 0, hasMore: this.options.endless ?? hasMore })
  }

  private async ask(search: Search, page: number, size: number): Promise<unknown> {
    const outcome = await this.outcomeOf('page', this.load(search, page, size), isList)
    if (!outcome) return undefined
    this.reason = outcome.reason
    if (outcome.reply) this.isNewSearch = false
    // The rows of the last search are no answer to a new one. A reload that fails leaves what is there.
    if (this.isNewSearch) this.dropRows()
    return outcome.reply
  }

  private dropRows(): void {
    Object.assign(this, { rows: [], page: 0, count: undefined, metadata: undefined, hasMore: false })
  }

  private unseen(rows: Row[]): Row[] {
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

function pageOf<Row>(reply: unknown, page: number, expectedSize: number, knownCount?: number): Page<Row> {
  const { rows, count: told } = rowsOf<Row>(reply)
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

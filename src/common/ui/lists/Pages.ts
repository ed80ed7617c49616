import { isNoError, rowsOf, type ApiReply } from '@/common/http/reply'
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
  /** The last request brought no list. */
  failed = false
  readonly size: number
  private asked?: { search: Search; page: number }
  private isNewSearch = false
  private rowsLeft = 0

  constructor(
    private readonly load: (search: Search, page: number, size: number) => Promise<unknown>,
    /** `append`: each page goes below the last, for scrolling and "Load more". `endless`: a short page is not the last. */
    private readonly options: { size?: number; append?: boolean; endless?: boolean; key?: (row: Row) => unknown } = {},
  ) {
    super()
    this.size = options.size ?? 10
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

  async goTo(page: number): Promise<void> {
    if (this.asked) await this.fetch(this.asked.search, page)
  }

  /** The next page; after a failure, the page that failed. */
  async more(): Promise<void> {
    const next = Math.max(1, this.page + 1 - Math.ceil(this.rowsLeft / this.size))
    if (!this.loading) await this.goTo(this.failed ? (this.asked?.page ?? 1) : next)
  }

  /**
   * A loaded row no longer answers the search, so those behind it have moved up, one of them onto a page that is
   * loaded already. `more` steps back for it. For a list that appends and has a `key`, by which no row comes twice.
   */
  rowLeft(): void {
    this.rowsLeft++
  }

  reload(): Promise<void> {
    this.rowsLeft = 0
    return this.goTo(this.options.append ? 1 : (this.asked?.page ?? 1))
  }

  private async fetch(search: Search, page: number): Promise<void> {
    this.asked = { search, page }
    const { asked } = this
    const reply = await this.newest('page', this.load(search, page, this.size))
    if (this.asked !== asked) return

    this.failed = reply === undefined || !isNoError(reply)
    if (!this.failed) this.take(reply, page)
    // The rows of the last search are no answer to a new one. A reload that fails leaves what is there.
    else if (this.isNewSearch) Object.assign(this, { rows: [], page: 0, count: undefined, hasMore: false })
  }

  private take(reply: unknown, page: number): void {
    const { rows, count } = rowsOf<Row>(reply)
    const lastPage = (reply as ApiReply).metadata?.total_page ?? (count === undefined ? undefined : count / this.size)
    this.rows = this.options.append && (page > 1 || this.rowsLeft) ? [...this.rows, ...this.unseen(rows)] : rows
    this.rowsLeft = 0
    this.isNewSearch = false
    this.page = page
    this.count = count
    this.hasMore = this.options.endless ?? (lastPage === undefined ? rows.length >= this.size : page < lastPage)
  }

  private unseen(rows: Row[]): Row[] {
    const { key } = this.options
    if (!key) return rows
    const seen = new Set(this.rows.map(key))
    return rows.filter((row) => !seen.has(key(row)))
  }
}

import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { Table } from './Table'

/** A list that one request brings whole, with its table: `<PagedList v-bind="list.bound">`. */
export class LoadedList<Row, Search = void> extends Controller {
  rows: Row[] = []
  /** Why the last request brought no list. */
  reason?: string
  /** Missing before the first search. */
  lastRequest?: { search: Search }
  readonly table: Table<Row> = new Table(() => this.rows.filter(this.isIncluded))

  constructor(
    private readonly request: (search: Search) => Promise<unknown>,
    /** Which of the rows the table shows. */
    private readonly isIncluded: (row: Row) => boolean = () => true,
  ) {
    super()
  }

  get listProps() {
    return { table: this.table, loading: this.loading, failure: this.reason, onRetry: this.reload }
  }

  /** The rows of the last search are no answer to a new one, so they go at once. */
  load(search: Search): Promise<boolean> {
    this.clear()
    this.lastRequest = { search }
    return this.reload()
  }

  /** Whether a list arrived. A reload that fails leaves what is there. */
  async reload(): Promise<boolean> {
    if (!this.lastRequest) return false
    const outcome = await this.replyOrReason('rows', this.request(this.lastRequest.search), containsList)
    if (outcome) this.reason = outcome.reason
    if (outcome?.reply) this.rows = parseListReply<Row>(outcome.reply).rows
    return Boolean(outcome?.reply)
  }

  override reloadShownData(): void {
    void this.reload()
  }

  /** The row as the service has it now; see `current` in `common/http`. */
  async loadCurrentVersion(row: Row): Promise<Row> {
    const { findCurrentVersion } = await import('@/common/http/current')
    return findCurrentVersion(row, this.request(this.lastRequest!.search))
  }

  clear(): void {
    this.cancelPending('rows')
    this.rows = []
    this.reason = this.lastRequest = undefined
    this.table.goTo(1)
  }
}

import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { Table } from './Table'

/** A list that one request loads completely. Show it with `<PagedList v-bind="list.listProps">`. */
export class LoadedList<Row, Search = void> extends Controller {
  rows: Row[] = []
  /** Why the last request failed. */
  reason?: string
  lastRequest?: { search: Search }
  readonly table: Table<Row> = new Table(() => this.rows.filter(this.isIncluded))

  constructor(
    private readonly requestList: (search: Search) => Promise<unknown>,
    private readonly isIncluded: (row: Row) => boolean = () => true,
  ) {
    super()
  }

  get listProps() {
    return { table: this.table, loading: this.loading, failure: this.reason, onRetry: this.reload }
  }

  /** Starts a new search. Removes the old rows at once, because they don't belong to it. */
  load(search: Search): Promise<boolean> {
    this.clear()
    this.lastRequest = { search }
    return this.reload()
  }

  /** Returns whether the request succeeded. If it failed, the old rows stay. */
  async reload(): Promise<boolean> {
    if (!this.lastRequest) return false
    const outcome = await this.getReplyOrFailureReason('rows', this.requestList(this.lastRequest.search), containsList)
    if (outcome) this.reason = outcome.reason
    if (outcome?.reply) this.rows = parseListReply<Row>(outcome.reply).rows
    return Boolean(outcome?.reply)
  }

  override reloadShownData(): void {
    void this.reload()
  }

  /** Loads the row again, because another person may have changed it. See `common/http/currentVersion`. */
  async loadCurrentVersion(row: Row): Promise<Row> {
    const { findCurrentVersion } = await import('@/common/http/currentVersion')
    return findCurrentVersion(row, this.requestList(this.lastRequest!.search))
  }

  clear(): void {
    this.cancelReadsAndTimers('rows')
    this.rows = []
    this.reason = this.lastRequest = undefined
    this.table.goToPage(1)
  }
}

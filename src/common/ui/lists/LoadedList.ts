import { isList, rowsOf } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { Table } from './Table'

/** A list that one request brings whole, with its table: `<PagedList v-bind="list.bound">`. */
export class LoadedList<Row, Search = void> extends Controller {
  rows: Row[] = []
  /** Why the last request brought no list. */
  reason?: string
  /** Missing before the first search. */
  asked?: { search: Search }
  readonly table: Table<Row> = new Table(() => this.rows.filter(this.keeps))

  constructor(
    private readonly request: (search: Search) => Promise<unknown>,
    /** Which of the rows the table shows. */
    private readonly keeps: (row: Row) => boolean = () => true,
  ) {
    super()
  }

  get bound() {
    return { table: this.table, loading: this.loading, failure: this.reason, onRetry: this.reload }
  }

  /** The rows of the last search are no answer to a new one, so they go at once. */
  load(search: Search): Promise<boolean> {
    this.clear()
    this.asked = { search }
    return this.reload()
  }

  /** Whether a list arrived. A reload that fails leaves what is there. */
  async reload(): Promise<boolean> {
    if (!this.asked) return false
    const outcome = await this.outcomeOf('rows', this.request(this.asked.search), isList)
    if (outcome) this.reason = outcome.reason
    if (outcome?.reply) this.rows = rowsOf<Row>(outcome.reply).rows
    return Boolean(outcome?.reply)
  }

  override readAgain(): void {
    void this.reload()
  }

  /** The row as the service has it now; see `current` in `common/http`. */
  async current(row: Row): Promise<Row> {
    const { current } = await import('@/common/http/current')
    return current(row, this.request(this.asked!.search))
  }

  clear(): void {
    this.forget('rows')
    this.rows = []
    this.reason = this.asked = undefined
    this.table.goTo(1)
  }
}

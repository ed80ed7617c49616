import { Controller } from '@/common/screen/Controller'
import { createForm, type Answers, type Fields } from '../inputs/fields'
import type { UnitLevel, UnitChoice } from '../inputs/unitChoice'
import type { Column } from './Column'
import { Pages } from './Pages'
import { Table } from './Table'

export type TableSearch<F extends Fields> = Answers<F> & { units: UnitChoice }

/** Describes a list that `PagedTable` shows, such as a history or a log. */
export interface PagedTableOptions<Row, F extends Fields = Fields> {
  heading: string
  columns: readonly Column<Row>[]
  load: (search: TableSearch<F>, page: number, size: number) => Promise<unknown>
  emptyText?: string
  /** Rows on a page. */
  size?: number
  /** The service sends all rows at once. They are sorted, filtered and divided into pages in the browser. */
  isLoadedWhole?: boolean
  /** Changing a filter starts a new search. */
  filters?: F
  /** Lets the person choose a unit, a tower or a cluster. The choice is passed to `load` as `units`. */
  unit?: UnitLevel | readonly UnitLevel[]
  /** Shown when the person unfolds a row. */
  detailColumns?: readonly Column<Row>[]
  /** A button in each row. If `run` returns something truthy, the list is reloaded. */
  action?: { label: string; run: (row: Row) => unknown; isOffered?: (row: Row) => unknown }
}

const TYPING_PAUSE_MS = 300

export class PagedTableController<Row, F extends Fields> extends Controller {
  search: TableSearch<F>
  readonly pages: Pages<Row, TableSearch<F>>
  readonly table?: Table<Row>
  rowWithPendingAction?: Row

  constructor(private readonly options: PagedTableOptions<Row, F>) {
    super()
    const { load, size, isLoadedWhole, filters = {} as F } = options
    this.search = { ...createForm(filters), units: {} }
    this.pages = this.addController(new Pages(load, isLoadedWhole ? { hasMore: false } : { size }))
    if (isLoadedWhole) this.table = new Table(() => this.pages.rows, { pageSize: size })
  }

  override start(): void {
    void this.pages.search(this.search)
  }

  changeSearch(changes: Partial<TableSearch<F>>): void {
    this.search = { ...this.search, ...changes }
    this.runLater('search', TYPING_PAUSE_MS, () => {
      this.table?.goToPage(1)
      return this.pages.search(this.search)
    })
  }

  async runAction(row: Row): Promise<void> {
    if (this.rowWithPendingAction) return
    this.rowWithPendingAction = row
    try {
      if (await this.options.action?.run(row)) await this.pages.reload()
    } finally {
      this.rowWithPendingAction = undefined
    }
  }
}

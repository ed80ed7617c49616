import { Controller } from '@/common/screen/Controller'
import { createForm, type Answers, type Fields } from '../inputs/fields'
import type { Level, UnitChoice } from '../inputs/unitChoice'
import type { Column } from './Column'
import { Pages } from './Pages'
import { Table } from './Table'

export type TableSearch<F extends Fields> = Answers<F> & { units: UnitChoice }

/** A list that needs no controller of its own, such as a history or a log. */
export interface PagedTableOptions<Row, F extends Fields = Fields> {
  heading: string
  columns: readonly Column<Row>[]
  load: (search: TableSearch<F>, page: number, size: number) => Promise<unknown>
  /** Said in place of the usual text when there are no rows. */
  empty?: string
  /** Rows on a page. */
  size?: number
  /** The service hands out all rows at once; they are sorted, filtered and cut into pages here. */
  isLoadedWhole?: boolean
  /** A change of one searches again. */
  filters?: F
  /** Offers to choose one; the choice is the search's `units`. */
  unit?: Level | readonly Level[]
  /** What a row shows when it is unfolded. */
  below?: readonly Column<Row>[]
  /** A button in each row. When `run` answers something truthy, the list is read again. */
  action?: { label: string; run: (row: Row) => unknown; offered?: (row: Row) => unknown }
}

const TYPING_PAUSE = 300

export class PagedTableController<Row, F extends Fields> extends Controller {
  search: TableSearch<F>
  readonly pages: Pages<Row, TableSearch<F>>
  readonly table?: Table<Row>
  /** The row whose action is under way. */
  acting?: Row

  constructor(private readonly options: PagedTableOptions<Row, F>) {
    super()
    const { load, size, isLoadedWhole, filters = {} as F } = options
    this.search = { ...createForm(filters), units: {} }
    this.pages = this.addController(new Pages(load, isLoadedWhole ? { endless: false } : { size }))
    if (isLoadedWhole) this.table = new Table(() => this.pages.rows, { count: size })
  }

  override start(): void {
    void this.pages.search(this.search)
  }

  change(changes: Partial<TableSearch<F>>): void {
    this.search = { ...this.search, ...changes }
    this.runLater('search', TYPING_PAUSE, () => {
      this.table?.goTo(1)
      return this.pages.search(this.search)
    })
  }

  async act(row: Row): Promise<void> {
    if (this.acting) return
    this.acting = row
    try {
      if (await this.options.action?.run(row)) await this.pages.reload()
    } finally {
      this.acting = undefined
    }
  }
}

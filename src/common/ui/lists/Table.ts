import { computed, markRaw, toRaw } from 'vue'
import { compareValues } from '@/common/format/compare'
import { Controller } from '@/common/screen/Controller'
import { getCellText, getSortValue, type Column } from './Column'
import { containsText } from './containsText'

export interface Sort {
  key: string
  descending?: boolean
}

export interface TableOptions<Row> {
  /** Rows on a page; Infinity for one long page. */
  pageSize?: number
  groupBy?: (keyof Row & string) | ((row: Row) => string)
  sort?: Sort
}

/** Sorts and filters a loaded list, and divides it into pages: `readonly table = new Table(() => this.data)`. */
export class Table<Row> extends Controller {
  pageSize: number
  sort?: Sort
  groupBy?: TableOptions<Row>['groupBy']
  filter = ''
  private requestedPage = 1
  private pickedRows: readonly Row[] = []
  private columnKeys = ''
  private readonly nonReactive = markRaw({ columns: [] as readonly Column<Row>[] })
  private readonly getArrangedRows: () => readonly Row[]

  constructor(
    readonly getRows: () => readonly Row[],
    { pageSize = 10, groupBy, sort }: TableOptions<Row> = {},
  ) {
    super()
    this.pageSize = pageSize
    this.groupBy = groupBy
    this.sort = sort
    // Formatting every cell of a wide report takes half a second, so it is done once and not at each keystroke.
    const visibleTexts = computed(() => getRows().map(this.getVisibleText))
    const getFilteredRows = () =>
      this.filter ? getRows().filter((_, at) => containsText(visibleTexts.value[at], this.filter)) : getRows()
    const arrangedRows = computed(() => this.arrangeRowsByGroup(this.sortRows(getFilteredRows())))
    this.getArrangedRows = () => arrangedRows.value
  }

  /** The rows of all pages that match the filter, in the order of the list. */
  get matchingRows(): readonly Row[] {
    return this.getArrangedRows()
  }

  /**
   * The ticked rows, for `v-model:picked`. Rows that the filter hides don't count, because the person can't see what
   * would happen to them. Read this once for a dialog and its request, so that both use the same rows.
   */
  get picked(): Row[] {
    if (!this.pickedRows.length) return []
    const matchingRows = new Set(this.matchingRows.map(toRaw))
    return this.pickedRows.filter((row) => matchingRows.has(toRaw(row)))
  }

  set picked(rows: readonly Row[]) {
    this.pickedRows = rows
  }

  get total(): number {
    return this.matchingRows.length
  }

  get pageCount(): number {
    return this.filter ? 1 : Math.ceil(this.total / this.pageSize) || 1
  }

  /** Never higher than the last page, even if the list has become shorter. */
  get page(): number {
    return Math.min(this.requestedPage, this.pageCount)
  }

  get offset(): number {
    return this.page > 1 ? (this.page - 1) * this.pageSize : 0
  }

  get rows(): readonly Row[] {
    return this.filter ? this.matchingRows : this.matchingRows.slice(this.offset, this.offset + this.pageSize)
  }

  goToPage(page: number): void {
    this.requestedPage = Math.max(1, page)
  }

  setFilter(text: string): void {
    this.filter = text
    this.goToPage(1)
  }

  /** Sorts in ascending order. A second call with the same key reverses the order. */
  sortBy(key: string): void {
    this.sort = { key, descending: this.sort?.key === key && !this.sort.descending }
    this.goToPage(1)
  }

  /** `PagedList` calls this, so that the filter searches the texts that the person sees and not the ids behind them. */
  setShownColumns(columns: readonly Column<Row>[]): void {
    // A view may pass new but equal columns at each render. Only their keys are reactive, to avoid endless renders.
    this.nonReactive.columns = columns
    this.columnKeys = columns.map(({ key }) => key).join()
  }

  getGroup(row: Row): string | undefined {
    const { groupBy } = this
    return groupBy && (typeof groupBy === 'function' ? groupBy(row) : String(row[groupBy] ?? ''))
  }

  private get columns(): readonly Column<Row>[] {
    return this.columnKeys ? this.nonReactive.columns : []
  }

  private getVisibleText(row: Row): unknown {
    return this.columns.length ? this.columns.map((column) => getCellText(column, row)).join('\n') : row
  }

  private sortRows(rows: readonly Row[]): readonly Row[] {
    if (!this.sort) return rows
    const { key, descending } = this.sort
    const column = this.columns.find((column) => column.key === key)
    return rows
      .map((row) => ({ row, value: getSortValue(row, key, column) ?? '' }))
      .sort((one, other) => compareValues(one.value, other.value) * (descending ? -1 : 1))
      .map(({ row }) => row)
  }

  /** Puts the rows of each group together. The groups are in the order in which their first rows appear. */
  private arrangeRowsByGroup(rows: readonly Row[]): readonly Row[] {
    if (!this.groupBy) return rows
    const groups = new Map(rows.map((row) => [this.getGroup(row), [] as Row[]]))
    for (const row of rows) groups.get(this.getGroup(row))!.push(row)
    return [...groups.values()].flat()
  }
}

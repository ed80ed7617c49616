import { computed, markRaw, toRaw } from 'vue'
import { compareValues } from '@/common/format/compare'
import { Controller } from '@/common/screen/Controller'
import { getCellText, getSortValue, type Column } from './Column'
import { containsText } from './matches'

export interface Sort {
  key: string
  descending?: boolean
}

export interface TableOptions<Row> {
  /** Rows on a page; Infinity for one long page. */
  count?: number
  groupBy?: (keyof Row & string) | ((row: Row) => string)
  sort?: Sort
}

/** Sorts, filters and cuts into pages a list that is loaded: `readonly table = new Table(() => this.data)`. */
export class Table<Row> extends Controller {
  count: number
  sort?: Sort
  groupBy?: TableOptions<Row>['groupBy']
  filter = ''
  private wantedPage = 1
  private pickedRows: readonly Row[] = []
  private columnKeys = ''
  private readonly latest = markRaw({ columns: [] as readonly Column<Row>[] })
  private readonly getArrangedRows: () => readonly Row[]

  constructor(
    readonly getRows: () => readonly Row[],
    { count = 10, groupBy, sort }: TableOptions<Row> = {},
  ) {
    super()
    this.count = count
    this.groupBy = groupBy
    this.sort = sort
    // Formatting every cell of a wide report takes half a second, so it is done once and not at each keystroke.
    const texts = computed(() => getRows().map(this.getVisibleText))
    const filtered = () =>
      this.filter ? getRows().filter((_, at) => containsText(texts.value[at], this.filter)) : getRows()
    const arranged = computed(() => this.groupRows(this.sortRows(filtered())))
    this.getArrangedRows = () => arranged.value
  }

  /** The rows of all pages that pass the filter, in their order. */
  get matchingRows(): readonly Row[] {
    return this.getArrangedRows()
  }

  /**
   * The ticked rows, for `v-model:picked`, as long as they are in the list and pass its filter: what nobody sees is not
   * acted on. A dialog and its request share one reading of it.
   */
  get picked(): Row[] {
    if (!this.pickedRows.length) return []
    const seen = new Set(this.matchingRows.map(toRaw))
    return this.pickedRows.filter((row) => seen.has(toRaw(row)))
  }

  set picked(rows: readonly Row[]) {
    this.pickedRows = rows
  }

  get total(): number {
    return this.matchingRows.length
  }

  /** While a filter is typed, all that matches stands on one page. */
  get pageCount(): number {
    return this.filter ? 1 : Math.ceil(this.total / this.count) || 1
  }

  /** Never beyond the end, also when the list has shrunk. */
  get page(): number {
    return Math.min(this.wantedPage, this.pageCount)
  }

  /** How many rows come before this page. */
  get offset(): number {
    return this.page > 1 ? (this.page - 1) * this.count : 0
  }

  get rows(): readonly Row[] {
    return this.filter ? this.matchingRows : this.matchingRows.slice(this.offset, this.offset + this.count)
  }

  goTo(page: number): void {
    this.wantedPage = Math.max(1, page)
  }

  setFilter(text: string): void {
    this.filter = text
    this.goTo(1)
  }

  /** Ascending; descending when it is sorted so already. */
  sortBy(key: string): void {
    this.sort = { key, descending: this.sort?.key === key && !this.sort.descending }
    this.goTo(1)
  }

  /** Told by the list that shows it, so that the filter finds what a person sees and not the ids behind it. */
  setShownColumns(columns: readonly Column<Row>[]): void {
    // A view may pass new but equal columns at each redraw. Only their keys are watched, or it would redraw for ever.
    this.latest.columns = columns
    this.columnKeys = columns.map(({ key }) => key).join()
  }

  getGroup(row: Row): string | undefined {
    const { groupBy } = this
    return groupBy && (typeof groupBy === 'function' ? groupBy(row) : String(row[groupBy] ?? ''))
  }

  private get columns(): readonly Column<Row>[] {
    return this.columnKeys ? this.latest.columns : []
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

  /** Each group stands where its first row does. */
  private groupRows(rows: readonly Row[]): readonly Row[] {
    if (!this.groupBy) return rows
    const groups = new Map(rows.map((row) => [this.getGroup(row), [] as Row[]]))
    for (const row of rows) groups.get(this.getGroup(row))!.push(row)
    return [...groups.values()].flat()
  }
}

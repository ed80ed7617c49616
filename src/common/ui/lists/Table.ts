import { computed, markRaw, toRaw } from 'vue'
import { compare } from '@/common/format/compare'
import { Controller } from '@/common/screen/Controller'
import { cellText, sortValue, type Column } from './Column'
import { matches } from './matches'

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
  private ticked: readonly Row[] = []
  private columnKeys = ''
  private readonly latest = markRaw({ columns: [] as readonly Column<Row>[] })
  private readonly arranged: () => readonly Row[]

  constructor(
    readonly source: () => readonly Row[],
    { count = 10, groupBy, sort }: TableOptions<Row> = {},
  ) {
    super()
    this.count = count
    this.groupBy = groupBy
    this.sort = sort
    // Formatting every cell of a wide report takes half a second, so it is done once and not at each keystroke.
    const texts = computed(() => source().map(this.seenOf))
    const filtered = () => (this.filter ? source().filter((_, at) => matches(texts.value[at], this.filter)) : source())
    const arranged = computed(() => this.grouped(this.sorted(filtered())))
    this.arranged = () => arranged.value
  }

  /** The rows of all pages that pass the filter, in their order. */
  get matching(): readonly Row[] {
    return this.arranged()
  }

  /**
   * The ticked rows, for `v-model:picked`, as long as they are in the list and pass its filter: what nobody sees is not
   * acted on. A dialog and its request share one reading of it.
   */
  get picked(): Row[] {
    if (!this.ticked.length) return []
    const seen = new Set(this.matching.map(toRaw))
    return this.ticked.filter((row) => seen.has(toRaw(row)))
  }

  set picked(rows: readonly Row[]) {
    this.ticked = rows
  }

  get total(): number {
    return this.matching.length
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
    return this.filter ? this.matching : this.matching.slice(this.offset, this.offset + this.count)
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
  shownAs(columns: readonly Column<Row>[]): void {
    // A view may pass new but equal columns at each redraw. Only their keys are watched, or it would redraw for ever.
    this.latest.columns = columns
    this.columnKeys = columns.map(({ key }) => key).join()
  }

  groupOf(row: Row): string | undefined {
    const { groupBy } = this
    return groupBy && (typeof groupBy === 'function' ? groupBy(row) : String(row[groupBy] ?? ''))
  }

  private get columns(): readonly Column<Row>[] {
    return this.columnKeys ? this.latest.columns : []
  }

  private seenOf(row: Row): unknown {
    return this.columns.length ? this.columns.map((column) => cellText(column, row)).join('\n') : row
  }

  private sorted(rows: readonly Row[]): readonly Row[] {
    if (!this.sort) return rows
    const { key, descending } = this.sort
    const column = this.columns.find((column) => column.key === key)
    return rows
      .map((row) => ({ row, value: sortValue(row, key, column) ?? '' }))
      .sort((one, other) => compare(one.value, other.value) * (descending ? -1 : 1))
      .map(({ row }) => row)
  }

  /** Each group stands where its first row does. */
  private grouped(rows: readonly Row[]): readonly Row[] {
    if (!this.groupBy) return rows
    const groups = new Map(rows.map((row) => [this.groupOf(row), [] as Row[]]))
    for (const row of rows) groups.get(this.groupOf(row))!.push(row)
    return [...groups.values()].flat()
  }
}

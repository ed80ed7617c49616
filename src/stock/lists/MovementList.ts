import { addnoofdays, getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { Controller } from '@/common/screen/Controller'
import { onNewDay } from '@/common/screen/onNewDay'
import { Pages } from '@/common/ui/lists/Pages'
import type { Paging, Period } from '@/vantix/records/node'
import { defaultWarehouse, watchDefaultWarehouse } from '../lookups/warehouses'
import { getPageOfFullList } from './getPageOfFullList'

type AtWarehouse = { warehouse_id: string }
type MovementRequest<Given> = (given: AtWarehouse & Given) => Promise<unknown>

/** The requests that load a list. `to` is the day after the last day of the period. */
export type MovementRequests = {
  getPage: MovementRequest<Paging>
  getPageByReason?: MovementRequest<{ reason_id: string } & Paging>
  /** The person can choose one of these sizes. The first is used initially. */
  pageSizes?: readonly number[]
} & ({ getPageByPeriod: MovementRequest<Period & Paging> } | { getAllByPeriod: MovementRequest<Period> })

export const PAGE_SIZES = [20, 50, 100, 200]

interface Filter {
  from: string
  to: string
  reason?: string
  /** The service accepts only one filter at a time. */
  filterBy?: 'dates' | 'reason'
}

const createEmptyFilter = (): Filter => ({ from: '', to: today() })

/** The stock movements of the default warehouse, page by page. They can be filtered by period or by reason. */
export class MovementList<Row> extends Controller {
  filter = createEmptyFilter()
  readonly pageSizes: readonly number[]
  readonly pages: Pages<Row, Filter>

  constructor(readonly requests: MovementRequests) {
    super()
    this.pageSizes = requests.pageSizes ?? PAGE_SIZES
    this.pages = this.addController(new Pages<Row, Filter>(this.requestPage, { size: this.pageSizes[0] }))
  }

  override start(): void {
    this.onEnd(watchDefaultWarehouse(() => this.applyFilter(this.filter)))
    this.onEnd(onNewDay(this.updateLastDay))
  }

  /** If the person chooses the end of the period but no start, today is filled in as the start. */
  filterByDates(days: Partial<Period>): Promise<void> {
    const { from, to } = { ...this.filter, ...days }
    const isDateRemoved = Object.values(days).includes('')
    return this.applyFilter({ from: isDateRemoved ? from : from || today(), to, filterBy: 'dates' })
  }

  filterByReason(reason: string | undefined): Promise<void> {
    return this.applyFilter({ ...createEmptyFilter(), reason, filterBy: reason ? 'reason' : undefined })
  }

  clearFilter(): Promise<void> {
    return this.applyFilter(createEmptyFilter())
  }

  /** Replaces yesterday's date when a new day begins. Only a list that is filtered by dates is reloaded. */
  private updateLastDay(replacePreviousDay: <Form extends object>(form: Form) => Form): void {
    const { to } = replacePreviousDay({ to: this.filter.to })
    if (to === this.filter.to) return
    if (this.filter.filterBy === 'dates') void this.applyFilter({ ...this.filter, to })
    else this.filter.to = to
  }

  private applyFilter(filter: Filter): Promise<void> {
    this.filter = filter
    return this.pages.search(filter)
  }

  private requestPage({ filterBy, from, to, reason }: Filter, page_no: number, per_page: number): Promise<unknown> {
    const { requests } = this
    const warehouse = { warehouse_id: defaultWarehouse()!.uuid }
    const paging = { per_page, page_no }
    if (!filterBy) return requests.getPage({ ...warehouse, ...paging })
    if (filterBy === 'reason') return requests.getPageByReason!({ ...warehouse, reason_id: reason!, ...paging })
    const period = { ...warehouse, from: from || today(), to: getYMD(addnoofdays(to || today(), 1)) }
    return 'getPageByPeriod' in requests
      ? requests.getPageByPeriod({ ...period, ...paging })
      : getPageOfFullList(requests.getAllByPeriod(period), paging)
  }
}

import { addnoofdays, getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { Controller } from '@/common/screen/Controller'
import { onNewDay } from '@/common/screen/onNewDay'
import { Pages } from '@/common/ui/lists/Pages'
import type { Paging, Period } from '@/vantix/records/node'
import { defaultWarehouse, onWarehouseChange } from '../lookups/warehouses'
import { cutIntoPage } from './pageOfWhole'

type At = { warehouse_id: string }
type Read<Given> = (given: At & Given) => Promise<unknown>

/** The calls behind one list. A period's `to` is the day after its last. */
export type MovementCalls = {
  page: Read<Paging>
  ofReason?: Read<{ reason_id: string } & Paging>
  /** The first is the one to begin with. */
  sizes?: readonly number[]
} & ({ ofPeriod: Read<Period & Paging> } | { wholePeriod: Read<Period> })

export const PAGE_SIZES = [20, 50, 100, 200]

interface Filter {
  from: string
  to: string
  reason?: string
  /** The service filters by one thing at a time. */
  by?: 'dates' | 'reason'
}

const noFilter = (): Filter => ({ from: '', to: today() })

/** The movements of the default warehouse, page by page: all, those of a period, or those of a reason. */
export class MovementList<Row> extends Controller {
  filter = noFilter()
  readonly sizes: readonly number[]
  readonly pages: Pages<Row, Filter>

  constructor(readonly calls: MovementCalls) {
    super()
    this.sizes = calls.sizes ?? PAGE_SIZES
    this.pages = this.addController(new Pages<Row, Filter>(this.ask, { size: this.sizes[0] }))
  }

  override start(): void {
    this.onEnd(onWarehouseChange(() => this.search(this.filter)))
    this.onEnd(onNewDay(this.followDay))
  }

  /** Without a first day the period begins today, and the field says so. */
  filterByDates(days: Partial<Period>): Promise<void> {
    const { from, to } = { ...this.filter, ...days }
    const isEmptied = Object.values(days).includes('')
    return this.search({ from: isEmptied ? from : from || today(), to, by: 'dates' })
  }

  filterByReason(reason: string | undefined): Promise<void> {
    return this.search({ ...noFilter(), reason, by: reason ? 'reason' : undefined })
  }

  clearFilter(): Promise<void> {
    return this.search(noFilter())
  }

  /** A list stays on its page, unless its period grows. */
  private followDay(renewed: <Form extends object>(form: Form) => Form): void {
    const { to } = renewed({ to: this.filter.to })
    if (to === this.filter.to) return
    if (this.filter.by === 'dates') void this.search({ ...this.filter, to })
    else this.filter.to = to
  }

  private search(filter: Filter): Promise<void> {
    this.filter = filter
    return this.pages.search(filter)
  }

  private ask({ by, from, to, reason }: Filter, page_no: number, per_page: number): Promise<unknown> {
    const { calls } = this
    const at = { warehouse_id: defaultWarehouse()!.uuid }
    const paging = { per_page, page_no }
    if (!by) return calls.page({ ...at, ...paging })
    if (by === 'reason') return calls.ofReason!({ ...at, reason_id: reason!, ...paging })
    const period = { ...at, from: from || today(), to: getYMD(addnoofdays(to || today(), 1)) }
    return 'ofPeriod' in calls
      ? calls.ofPeriod({ ...period, ...paging })
      : cutIntoPage(calls.wholePeriod(period), paging)
  }
}

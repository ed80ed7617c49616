import { watch } from 'vue'
import { ignoreFailure } from '@/common/http/quietly'
import { containsList, parseListReply } from '@/common/http/reply'
import { hasRight } from '@/common/rights/hasRight'
import { Pages } from '@/common/ui/lists/Pages'
import { WorkOrderService } from '../api/WorkOrderService'
import { session } from '../frame/session'
import { FORM_TYPE } from '../records/constants'
import type { StatusCount, WorkOrder, WorkOrderRow } from '../records/workOrder'
import { RecordList } from '../viewer/RecordList'
import { addWorkOrder } from './adding/addWorkOrder'
import { FIRST_FILTER, getPage, type ListSearch } from './list/firstPage'
import { onWorkOrderChange, type WorkOrderNews } from './news'
import { isLimitedAndDelayed, type WorkOrderKind } from './rules'

export interface ListProps {
  type: WorkOrderKind
  /** With `self`, only what is assigned to the signed-in user. */
  viewObject?: { self?: boolean }
  /** Its tab is not in front. */
  behind?: boolean
  /** The person is in another app or browser tab. After either, the list shows what others have done meanwhile. */
  away?: boolean
}

/** The site's work orders or breakdowns, page by page, with a count for each status. */
export class WorkOrderMultiViewController extends RecordList<WorkOrderRow, WorkOrder> {
  filter = { ...FIRST_FILTER }
  /** Null until they have arrived. */
  counts: Record<string, number> | null = null
  /** The status that the rows on screen were asked for. */
  listed = FIRST_FILTER.Status
  readonly pages = this.addController(
    new Pages<WorkOrderRow, ListSearch>(getPage, { append: true, key: ({ wo }) => wo.uuid }),
  )
  /** The search that the rows came from. The search box may hold a text that was not searched for yet. */
  private search?: ListSearch
  private reloaded?: Promise<unknown>

  constructor(
    private readonly props: ListProps,
    /** The first page, or its failure, has arrived. */
    private readonly stands: () => void = () => {},
  ) {
    super()
  }

  get isBreakdown(): boolean {
    return this.props.type === FORM_TYPE.BREAKDOWN
  }

  get isFiltered(): boolean {
    return Boolean(this.filter.seq_str || this.filter.flag_delay || this.filter.category_uuid)
  }

  get mayAdd(): boolean {
    return hasRight(session.user?.permissions, 'PPM_WRK', 'C')
  }

  /** After a reload the open work order may lie on a page that is not loaded. Its viewer needs only the uuid. */
  override get openRecord(): WorkOrder | undefined {
    return super.openRecord ?? (this.openUuid ? ({ uuid: this.openUuid } as WorkOrder) : undefined)
  }

  getRecord({ wo }: WorkOrderRow): WorkOrder {
    return wo
  }

  override start(): void {
    super.start()
    this.onEnd(onWorkOrderChange(this.follow))
    void this.loadRows().then(this.stands)
    void this.loadCounts()
    this.onEnd(watch(() => this.props.behind || this.props.away, this.comeBack))
  }

  override reloadShownData(): void {
    super.reloadShownData()
    void this.loadCounts()
  }

  /** A change of status alone leaves the counts as they are. */
  async filterWorkOrder(change: Partial<typeof FIRST_FILTER> = {}): Promise<void> {
    const counted = this.search?.seq_str
    Object.assign(this.filter, change)
    this.closeIfUnchanged()
    const rows = this.loadRows()
    const keepsCounts = Object.keys(change).join() === 'Status' && counted === this.search?.seq_str
    if (!keepsCounts) this.counts = null
    await Promise.all([rows, this.counts ?? this.loadCounts()])
  }

  clearFilters(): Promise<void> {
    return this.filterWorkOrder(FIRST_FILTER)
  }

  mayOpen(wo: WorkOrder): boolean {
    return session.user?.role === 'admin' || !isLimitedAndDelayed(wo)
  }

  override async open(wo: WorkOrder): Promise<void> {
    if (this.mayOpen(wo)) await super.open(wo)
  }

  add(): Promise<void> {
    return this.openLoadedRecord(async () => {
      const wo = await addWorkOrder({ breakdown: this.isBreakdown })
      await this.reloaded
      return wo && this.findRow(wo.uuid) && wo
    })
  }

  protected override get isBehind(): boolean {
    return Boolean(this.props.behind)
  }

  /** Rows that were scrolled to stay where they are. */
  private comeBack(isBehind?: boolean): void {
    if (isBehind) return
    if (this.pages.page < 2) void this.pages.reload()
    void this.loadCounts()
  }

  /** A moved row stays where it is until the next search, so that the list does not move under the finger. */
  private follow({ what, wo, asset }: WorkOrderNews): void {
    const row = this.findRow(wo.uuid)
    if (what === 'added') this.reloaded = this.pages.reload()
    else if (what === 'deleted') this.onDeleted(wo)
    else if (row) Object.assign(row, { wo, as: asset === undefined ? row.as : asset })
    if (what === 'moved') this.pages.noteRemovedRow()
    if (what !== 'edited') void this.loadCounts()
  }

  private async loadRows(): Promise<void> {
    const seq_str = this.filter.seq_str.trim()
    this.search = { ...this.filter, seq_str, isSelf: this.props.viewObject?.self, breakdown: this.isBreakdown }
    await this.pages.search(this.search)
    if (!this.pages.loading) this.listed = this.filter.Status
  }

  /** Where the network is gone, the list itself says so. */
  private async loadCounts(): Promise<void> {
    const asked = ignoreFailure(WorkOrderService.getWoStatCount(this.search!))
    const reply = await this.acceptedReply('counts', asked, { isAccepted: containsList })
    if (reply)
      this.counts = Object.fromEntries(parseListReply<StatusCount>(reply).rows.map((row) => [row.Status, row.count]))
  }
}

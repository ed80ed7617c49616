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
import { openAddWorkOrderDialog } from './adding/addWorkOrder'
import { DEFAULT_FILTER, takePrefetchedOrRequestPage, type ListSearch } from './list/firstPage'
import { onWorkOrderChange, type WorkOrderChange } from './news'
import { isRestrictedAndDelayed, type WorkOrderKind } from './rules'

export interface WorkOrderListProps {
  type: WorkOrderKind
  /** With `self`, only what is assigned to the signed-in user. */
  viewObject?: { self?: boolean }
  /** Its tab is not in front. */
  isBehind?: boolean
  /** The person is in another app or browser tab. After either, the list shows what others have done meanwhile. */
  isAway?: boolean
}

/** The site's work orders or breakdowns, page by page, with a count for each status. */
export class WorkOrderMultiViewController extends RecordList<WorkOrderRow, WorkOrder> {
  filter = { ...DEFAULT_FILTER }
  /** Null until they have arrived. */
  counts: Record<string, number> | null = null
  /** The status that the rows on screen were asked for. */
  listedStatus = DEFAULT_FILTER.Status
  readonly pages = this.addController(
    new Pages<WorkOrderRow, ListSearch>(takePrefetchedOrRequestPage, { append: true, key: ({ wo }) => wo.uuid }),
  )
  /** The search that the rows came from. The search box may hold a text that was not searched for yet. */
  private lastSearch?: ListSearch
  private pendingReload?: Promise<unknown>

  constructor(
    private readonly props: WorkOrderListProps,
    /** The first page, or its failure, has arrived. */
    private readonly onFirstPage: () => void = () => {},
  ) {
    super()
  }

  get isBreakdown(): boolean {
    return this.props.type === FORM_TYPE.BREAKDOWN
  }

  get isFiltered(): boolean {
    return Boolean(this.filter.seq_str || this.filter.flag_delay || this.filter.category_uuid)
  }

  get canAdd(): boolean {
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
    this.onEnd(onWorkOrderChange(this.updateAfterChange))
    void this.loadRows().then(this.onFirstPage)
    void this.loadCounts()
    this.onEnd(watch(() => this.props.isBehind || this.props.isAway, this.reloadOnReturn))
  }

  override reloadShownData(): void {
    super.reloadShownData()
    void this.loadCounts()
  }

  /** A change of status alone leaves the counts as they are. */
  async filterWorkOrder(change: Partial<typeof DEFAULT_FILTER> = {}): Promise<void> {
    const previousNumber = this.lastSearch?.seq_str
    Object.assign(this.filter, change)
    this.closeIfUnchanged()
    const rowsRequest = this.loadRows()
    const areCountsValid = Object.keys(change).join() === 'Status' && previousNumber === this.lastSearch?.seq_str
    if (!areCountsValid) this.counts = null
    await Promise.all([rowsRequest, this.counts ?? this.loadCounts()])
  }

  clearFilters(): Promise<void> {
    return this.filterWorkOrder(DEFAULT_FILTER)
  }

  canOpen(wo: WorkOrder): boolean {
    return session.user?.role === 'admin' || !isRestrictedAndDelayed(wo)
  }

  override async open(wo: WorkOrder): Promise<void> {
    if (this.canOpen(wo)) await super.open(wo)
  }

  addAndOpen(): Promise<void> {
    return this.openLoadedRecord(async () => {
      const wo = await openAddWorkOrderDialog({ breakdown: this.isBreakdown })
      await this.pendingReload
      return wo && this.findRow(wo.uuid) && wo
    })
  }

  protected override get isBehind(): boolean {
    return Boolean(this.props.isBehind)
  }

  /** Rows that were scrolled to stay where they are. */
  private reloadOnReturn(isBehind?: boolean): void {
    if (isBehind) return
    if (this.pages.page < 2) void this.pages.reload()
    void this.loadCounts()
  }

  /** A moved row stays where it is until the next search, so that the list does not move under the finger. */
  private updateAfterChange({ action, wo, asset }: WorkOrderChange): void {
    const row = this.findRow(wo.uuid)
    if (action === 'added') this.pendingReload = this.pages.reload()
    else if (action === 'deleted') this.onDeleted(wo)
    else if (row) Object.assign(row, { wo, as: asset === undefined ? row.as : asset })
    if (action === 'moved') this.pages.noteRemovedRow()
    if (action !== 'edited') void this.loadCounts()
  }

  private async loadRows(): Promise<void> {
    const seq_str = this.filter.seq_str.trim()
    this.lastSearch = { ...this.filter, seq_str, isSelf: this.props.viewObject?.self, breakdown: this.isBreakdown }
    await this.pages.search(this.lastSearch)
    if (!this.pages.loading) this.listedStatus = this.filter.Status
  }

  /** Where the network is gone, the list itself says so. */
  private async loadCounts(): Promise<void> {
    const countsRequest = ignoreFailure(WorkOrderService.getWoStatCount(this.lastSearch!))
    const reply = await this.acceptedReply('counts', countsRequest, { isAccepted: containsList })
    if (reply)
      this.counts = Object.fromEntries(parseListReply<StatusCount>(reply).rows.map((row) => [row.Status, row.count]))
  }
}

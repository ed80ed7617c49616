import { watch } from 'vue'
import { containsList, parseListReply, type ApiReply } from '@/common/http/reply'
import { Pages } from '@/common/ui/lists/Pages'
import type { StatusCount } from '../records/workOrder'
import { RecordList } from '../viewer/RecordList'
import type { LinkedRecords, Renewable } from './renewable'
import { getStatusBadge } from './statusBadges'

export interface StatusSearch {
  status: string
  str: string
}

/** Adds a page count to a reply that has none. The page then counts as the last one. */
export async function addMissingPageCount(request: Promise<ApiReply>): Promise<ApiReply> {
  const reply = await request
  // The service may return an empty list as a plain array.
  return Array.isArray(reply) ? reply : { metadata: { total_page: 1 }, ...reply }
}

/** The base of the lists of contracts and compliance items. The service searches them and filters them by status. */
export abstract class RenewableList<Row extends object, T extends Renewable> extends RecordList<Row, T> {
  readonly pages = this.addController(
    new Pages<Row, StatusSearch>((search, page) => addMissingPageCount(this.requestPage(search, page)), {
      append: true,
      key: (row) => this.getRecord(row).uuid,
    }),
  )
  text = ''
  /** Undefined until the counts are loaded, and after a failure. */
  statusCounts?: Record<string, number>
  private lastSearchText = ''

  constructor(
    private readonly statuses: readonly string[],
    public status: string,
  ) {
    super()
  }

  protected abstract requestPage(search: StatusSearch, page_no: number): Promise<ApiReply<Row[]>>

  protected abstract requestCounts(): Promise<ApiReply<StatusCount[]>>

  override start(): void {
    super.start()
    void this.pages.search({ status: this.status, str: '' })
    void this.loadCounts()
    const scheduleSearch = () => this.searchText !== this.lastSearchText && this.runLater('search', 300, this.search)
    this.onEnd(watch(() => this.text, scheduleSearch))
  }

  protected get searchText(): string {
    return this.text.trim()
  }

  override reloadShownData(): void {
    super.reloadShownData()
    void this.loadCounts()
  }

  get statusChips() {
    const getCount = (status: string) => (this.statusCounts ? (this.statusCounts[status] ?? 0) : null)
    return this.statuses.map((key) => ({
      key,
      ...getStatusBadge(key),
      count: key === 'ALL' ? undefined : getCount(key),
    }))
  }

  search(): Promise<void> {
    this.cancelReadsAndTimers('search')
    this.closeIfUnchanged()
    this.lastSearchText = this.searchText
    return this.pages.search({ status: this.status, str: this.lastSearchText })
  }

  setStatus(status: string): Promise<void> {
    this.status = status
    return this.search()
  }

  async loadCounts(): Promise<void> {
    const outcome = await this.getReplyOrFailureReason('counts', this.requestCounts(), containsList)
    if (!outcome) return
    const { rows } = parseListReply<StatusCount>(outcome.reply)
    this.statusCounts =
      outcome.reply && Object.fromEntries(rows.map(({ Status, count }) => [Status, Number(count) || 0]))
  }

  /** A renewal creates a new record. So the viewer of the old record is closed. */
  async onRenewed({ uuid }: T): Promise<void> {
    if (this.openRecordUuid === uuid) this.closeIfUnchanged()
    await Promise.all([this.pages.reload(), this.loadCounts()])
  }

  override updateListedRecord(record: T, { asset, category }: LinkedRecords = {}): void {
    super.updateListedRecord(record)
    Object.assign(this.findRow(record.uuid) ?? {}, asset && { as: asset }, category && { category })
  }

  override closeAndRemoveFromList(record: T): void {
    super.closeAndRemoveFromList(record)
    void this.loadCounts()
  }
}

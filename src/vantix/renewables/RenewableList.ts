import { watch } from 'vue'
import { containsList, parseListReply, type ApiReply } from '@/common/http/reply'
import { Pages } from '@/common/ui/lists/Pages'
import type { StatusCount } from '../records/workOrder'
import { RecordList } from '../viewer/RecordList'
import type { Links, Renewable } from './renewable'
import { getStatusMark } from './statusMarks'

export interface StatusSearch {
  status: string
  str: string
}

/** A reply that does not tell how many pages there are is the last. */
export async function addPageCount(pending: Promise<ApiReply>): Promise<ApiReply> {
  const reply = await pending
  // An empty list may come bare.
  return Array.isArray(reply) ? reply : { metadata: { total_page: 1 }, ...reply }
}

/** The base of a list that is filtered by status, counted by status, and searched by the service. */
export abstract class RenewableList<Row extends object, T extends Renewable> extends RecordList<Row, T> {
  readonly pages = this.addController(
    new Pages<Row, StatusSearch>((search, page) => addPageCount(this.readPage(search, page)), {
      append: true,
      key: (row) => this.getRecord(row).uuid,
    }),
  )
  text = ''
  /** By status. Undefined while they are not known. */
  counts?: Record<string, number>
  private searched = ''

  constructor(
    private readonly statuses: readonly string[],
    public status: string,
  ) {
    super()
  }

  protected abstract readPage(search: StatusSearch, page_no: number): Promise<ApiReply<Row[]>>

  protected abstract readCounts(): Promise<ApiReply<StatusCount[]>>

  override start(): void {
    super.start()
    void this.pages.search({ status: this.status, str: '' })
    void this.updateStatus()
    const searchSoon = () => this.asked !== this.searched && this.runLater('search', 300, this.search)
    this.onEnd(watch(() => this.text, searchSoon))
  }

  /** What the service is asked for. */
  protected get asked(): string {
    return this.text.trim()
  }

  override reloadShownData(): void {
    super.reloadShownData()
    void this.updateStatus()
  }

  get statusChips() {
    const countOf = (status: string) => (this.counts ? (this.counts[status] ?? 0) : null)
    return this.statuses.map((key) => ({ key, ...getStatusMark(key), count: key === 'ALL' ? undefined : countOf(key) }))
  }

  search(): Promise<void> {
    this.cancelPending('search')
    this.closeIfUnchanged()
    this.searched = this.asked
    return this.pages.search({ status: this.status, str: this.searched })
  }

  setStatus(status: string): Promise<void> {
    this.status = status
    return this.search()
  }

  async updateStatus(): Promise<void> {
    const outcome = await this.replyOrReason('counts', this.readCounts(), containsList)
    if (!outcome) return
    const { rows } = parseListReply<StatusCount>(outcome.reply)
    this.counts = outcome.reply && Object.fromEntries(rows.map(({ Status, count }) => [Status, Number(count) || 0]))
  }

  /** By the time a renewal is answered, another record may be open. */
  async onRenewed({ uuid }: T): Promise<void> {
    if (this.openUuid === uuid) this.closeIfUnchanged()
    await Promise.all([this.pages.reload(), this.updateStatus()])
  }

  override onSaved(record: T, { asset, category }: Links = {}): void {
    super.onSaved(record)
    Object.assign(this.findRow(record.uuid) ?? {}, asset && { as: asset }, category && { category })
  }

  override onDeleted(record: T): void {
    super.onDeleted(record)
    void this.updateStatus()
  }
}

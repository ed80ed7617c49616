import type { Complaint } from '@/common/complaints/complaintRecord'
import { statusLabel } from '@/common/complaints/statuses'
import { formatDate } from '@/common/format/dates'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { listIn, Loaded } from '@/common/screen/Loaded'
import type { Column } from '@/common/ui/lists/Column'
import { Table } from '@/common/ui/lists/Table'
import { queryString } from '@/common/ui/search/queryString'
import { searchInWords, type SearchKind, type SearchValue } from '@/common/ui/search/searchKinds'
import { toast } from '@/common/toast'
import { residentColumns } from './columns'
import { slicesByStatus } from './counts'
import { DashboardComplaintController } from './DashboardComplaintController'
import { onlyPage, residentKinds, type ComplaintSearch, type Listing, type Payment } from './searches'

export const RESIDENT_STATUSES = ['Open', 'WIP', 'Hold', 'Closed', 'Reopen', 'Cancel']

/** The resident's screen: their own complaints, a search, and their unit's history. */
export class ComplaintController extends DashboardComplaintController {
  readonly table: Table<Complaint> = new Table(() => this.listed)
  view: 'own' | 'search' | 'stats' = 'own'
  /** Which of their own complaints are listed. Without a status, all. */
  own: { status?: string; nature?: number } = {}
  /** What the panel's box says. It counts from the panel's next search on. */
  payment: Payment = ''
  readonly dataStats = this.has(new Loaded(this.getHistory, listIn<Complaint>))

  get options(): SearchKind[] {
    return residentKinds()
  }

  get columns(): Column<Complaint>[] {
    return residentColumns(this.statusOf)
  }

  /** What the listed complaints were chosen by, for the head of a print. */
  get searched(): string {
    const { searchingObj: search, own } = this
    if (!search) return [LANG.MY_COMPLAINTS, own.status && statusLabel(own.status)].filter(Boolean).join(': ')
    const paid = search.payment && (search.payment === 'paid' ? LANG.PAID : LANG.UNPAID)
    return [searchInWords(this.options, search), formatDate(search.day), paid].filter(Boolean).join(', ')
  }

  get complaintPieChartData() {
    return slicesByStatus(this.dataStats.value ?? [], RESIDENT_STATUSES)
  }

  protected get listed(): Complaint[] {
    return this.data
  }

  override start(): void {
    void this.openingSearch()
    super.start()
  }

  async changeView(view: ComplaintController['view']): Promise<void> {
    this.view = view
    if (view === 'own') await this.searchComplaints(this.own.status, this.own.nature)
    if (view === 'stats') await this.complaintLoad()
  }

  /** With a status, only the first twenty are asked for. */
  searchComplaints(status?: string, nature?: number): Promise<void> {
    this.view = 'own'
    this.own = { status, nature }
    const query = status ? { status, complaint_category: nature, per_page: 20, page_no: 1 } : undefined
    return this.list({ path: 'my/complaints', query })
  }

  async searchItems(
    kind: string,
    values: readonly SearchValue[],
    day?: string,
    payment = this.searchingObj?.payment,
  ): Promise<void> {
    const { query, message } = queryString(kind, values)
    if (query === undefined) return toast('error', message)
    const search = { kind, values, day, payment }
    await this.list(this.listingOf(search, query), search)
  }

  async complaintLoad(): Promise<void> {
    await this.dataStats.load()
  }

  private getHistory() {
    return DataService.getRequest(at`complaintByFlat/${this.loggedinUser.flat_no ?? ''}/false/false`)
  }

  protected openingSearch(): Promise<void> {
    return this.searchComplaints('Open')
  }

  protected listingOf({ kind, payment }: ComplaintSearch, suffix: string): Listing {
    return { path: `complaintBy${kind}${suffix}/${payment === 'paid'}/${payment === 'unpaid'}` }
  }

  protected list(listing: Listing, search?: ComplaintSearch): Promise<void> {
    this.searchingObj = search
    this.table.setFilter('')
    return this.pages.search(listing)
  }

  protected async dataLoad({ path, query }: Listing, _page: number, _size: number): Promise<unknown> {
    return onlyPage(await DataService.getRequest(path, query))
  }

  protected afterLogging(_nature: number): Promise<void> {
    return this.searchComplaints('Open')
  }

  protected afterUpdate(_before: Complaint): Promise<void> {
    return this.pages.reload()
  }
}

import type { Complaint } from '@/common/complaints/complaintRecord'
import { formatDate } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import { Table } from '@/common/ui/lists/Table'
import { queryString } from '@/common/ui/search/queryString'
import { describeSearch, type SearchKind, type SearchValue } from '@/common/ui/search/searchKinds'
import { toast, removeToasts } from '@/common/toast'
import { DashboardComplaintController } from './DashboardComplaintController'
import { toSinglePageReply, type ComplaintSearch, type ListRequest, type PaymentFilter } from './complaintSearches'

/** The base class of the resident's and the administrator's complaint screens, whose lists can be searched. */
export abstract class SearchableComplaintsController extends DashboardComplaintController {
  readonly table: Table<Complaint> = new Table(() => this.filteredComplaints)
  /** The choice between paid and unpaid charges. It has no effect until the person searches in the search panel. */
  payment: PaymentFilter = ''

  abstract get options(): SearchKind[]
  abstract get columns(): Column<Complaint>[]
  protected abstract loadInitialList(): Promise<void>

  /** Describes the current search and filter, for the heading of a printed list. */
  get searchDescription(): string {
    const { searchingObj: search } = this
    const paymentLabel = search?.payment && (search.payment === 'paid' ? LANG.PAID : LANG.UNPAID)
    return [describeSearch(this.options, search), formatDate(search?.day), paymentLabel].filter(Boolean).join(', ')
  }

  protected get filteredComplaints(): Complaint[] {
    return this.data
  }

  override start(): void {
    void this.loadInitialList()
    super.start()
  }

  async searchItems(
    kind: string,
    values: readonly SearchValue[],
    day?: string,
    payment = this.searchingObj?.payment,
  ): Promise<void> {
    const { query, message } = queryString(kind, values)
    removeToasts('complaint search')
    if (query === undefined) return toast('error', message, { actionId: 'complaint search' })
    const search = { kind, values, day, payment }
    await this.loadComplaintList(this.createListRequest(search, query), search)
  }

  protected createListRequest({ kind, payment }: ComplaintSearch, pathSuffix: string): ListRequest {
    return { path: `complaintBy${kind}${pathSuffix}/${payment === 'paid'}/${payment === 'unpaid'}` }
  }

  protected loadComplaintList(request: ListRequest, search?: ComplaintSearch): Promise<void> {
    this.searchingObj = search
    this.table.setFilter('')
    return this.pages.search(request)
  }

  protected async dataLoad({ path, query }: ListRequest, _page: number, _size: number): Promise<unknown> {
    return toSinglePageReply(await DataService.getRequest(path, query))
  }

  protected reloadAfterUpdate(_previousComplaint: Complaint): Promise<void> {
    return this.pages.reload()
  }
}

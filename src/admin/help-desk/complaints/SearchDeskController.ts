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
import { toSinglePage, type ComplaintSearch, type Listing, type Payment } from './searches'

/** A complaint desk whose list is searched: the resident's, and the console. */
export abstract class SearchDeskController extends DashboardComplaintController {
  readonly table: Table<Complaint> = new Table(() => this.listed)
  /** What the panel's box says. It counts from the panel's next search on. */
  payment: Payment = ''

  abstract get options(): SearchKind[]
  abstract get columns(): Column<Complaint>[]
  protected abstract openingSearch(): Promise<void>

  /** What the listed complaints were chosen by, for the head of a print. */
  get searched(): string {
    const { searchingObj: search } = this
    const paid = search?.payment && (search.payment === 'paid' ? LANG.PAID : LANG.UNPAID)
    return [describeSearch(this.options, search), formatDate(search?.day), paid].filter(Boolean).join(', ')
  }

  protected get listed(): Complaint[] {
    return this.data
  }

  override start(): void {
    void this.openingSearch()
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
    await this.list(this.listingOf(search, query), search)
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
    return toSinglePage(await DataService.getRequest(path, query))
  }

  protected afterUpdate(_before: Complaint): Promise<void> {
    return this.pages.reload()
  }
}

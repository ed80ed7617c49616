import { DashboardComplaintController } from '@/admin/help-desk/complaints/DashboardComplaintController'
import { toSinglePageReply, type ListRequest } from '@/admin/help-desk/complaints/complaintSearches'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRowsIfList } from '@/common/screen/LoadedRecord'
import { validateForm } from '@/common/ui/inputs/checks'
import type { SearchValue } from '@/common/ui/search/searchKinds'
import { FeedNews, type Feed } from './FeedNews'

const FEED_REQUEST: ListRequest = { path: 'complaintFeed', isPaged: true }
const POLL_INTERVAL_MS = 60_000

/**
 * The help desk on the home screen. It shows the feed of open complaints, the complaints of one unit or of one status,
 * or those that were closed today. After a change, it loads the same list again.
 */
export class ComplaintFeedController extends DashboardComplaintController {
  readonly news = new FeedNews(this.shell.badge)

  get isFeedShown(): boolean {
    return !this.searchingObj
  }

  override start(): void {
    super.start()
    void this.showFeed()
    this.runRepeatedly('feed', POLL_INTERVAL_MS, async () => {
      if (this.isFeedShown && !this.pages.loading) await this.pages.reload()
    })
  }

  showFeed(): Promise<void> {
    this.searchingObj = undefined
    this.pages.clear()
    return this.pages.search(FEED_REQUEST)
  }

  /** Shows an empty list until the person has chosen a unit. */
  resetUnitSearch(): void {
    this.searchingObj = { kind: 'Flat', values: [] }
    this.pages.clear()
  }

  /** `kind` is "Flat" for the complaints of a unit, or "Status" for those of one status on `day`. */
  async searchItems(kind: string, values: readonly SearchValue[], day = ''): Promise<void> {
    const value = String(values[0] ?? '')
    this.searchingObj = { kind, values, day }
    this.pages.clear()
    if (!validateForm([[!value, LANG.PLEASE_SELECT_UNIT_NO, 'unit']])) return
    const path =
      kind === 'Flat'
        ? encodedPath`complaintByFlat/${value}`
        : encodedPath`complaintByDateAndStatus/${day}/${day}/${value}`
    await this.pages.search({ path })
  }

  getComplaintsByStatus(status = 'Open'): Promise<void> {
    this.searchingObj = { kind: 'AllOfStatus', values: [status] }
    this.pages.clear()
    return this.pages.search({ path: encodedPath`complaintByStatus/${status}/false/false` })
  }

  /** Does nothing on an empty page, because the feed has ended there. The service doesn't send the number of pages. */
  async nextPage(): Promise<void> {
    if (this.data.length) await this.pages.goToPage(this.pages.page + 1)
  }

  async previousPage(): Promise<void> {
    if (this.pages.page > 1) await this.pages.goToPage(this.pages.page - 1)
  }

  override showComplaintDetail(complaint: Complaint): Promise<void> {
    this.news.removeBoldClass(complaint)
    return super.showComplaintDetail(complaint)
  }

  protected async dataLoad({ path, isPaged }: ListRequest, page: number): Promise<unknown> {
    if (!isPaged) return toSinglePageReply(await DataService.getRequest(path))
    const feed = await DataService.getRequest<Feed>(path + encodedPath`/${page}`)
    const complaint = getRowsIfList<Complaint>(feed?.complaint)
    if (!complaint) return hasNoError(feed) ? undefined : feed
    this.news.markNewsAndNotify({ ...feed, complaint })
    return complaint.filter(({ status }) => status !== 'Closed')
  }

  protected reloadAfterNewComplaint(): Promise<void> {
    return this.pages.reload()
  }

  protected reloadAfterUpdate(): Promise<void> {
    return this.pages.reload()
  }

  protected override reloadAfterAssignmentOrJobCard(): Promise<void> {
    return this.pages.reload()
  }
}

import { Outstanding, type OutstandingRow } from '@/admin/books/Outstanding'
import type { NoticeRow } from '@/admin/communication/notices/noticeRecord'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { appCache } from '@/common/society/appCache'

const PAYMENT_WINDOW_FEATURES = 'top=200,left=200,width=600,height=600'

/** During this time after the payment window was opened, every return to this page refreshes the amounts. */
const PAYMENT_REFRESH_DURATION_MS = 15 * 60_000

/** The home page of a resident, with the flash news and the outstanding amount of each bill plan. */
export class UserApp extends AdminScreen {
  activeNotices: NoticeRow[] = []
  readonly outstanding = this.addController(new Outstanding())

  override start(): void {
    void this.getDashboardActiveNotice()
    if (this.loggedinUser.flat_no) void this.outstanding.load(this.loggedinUser)
    this.shell.navigation.dashboardCall()
    void this.shell.notices.getFooter()
    void this.showNoticesAndAdsOnce()
  }

  async getDashboardActiveNotice(): Promise<void> {
    const request = DataService.getRequest('myNotices', { category: 'TICKER' })
    const reply = await this.getAcceptedReply('news', request, { isAccepted: containsList, failureTone: 'info' })
    this.activeNotices = parseListReply<NoticeRow>(reply).rows
  }

  /** Lets the service calculate all amounts again. If there are no rows yet, the unit's bill plans are loaded first. */
  async refreshOutstanding(): Promise<void> {
    const { rows, refresh } = this.outstanding
    await (rows.length ? Promise.all(rows.map(refresh)) : refresh())
  }

  async payConfirmation(row: OutstandingRow): Promise<void> {
    const { flat_no, role } = this.loggedinUser
    const paymentModule = await this.getResultIfLatest('pay', import('@/admin/services/payNow'))
    const callbacks = {
      onOpened: this.refreshOutstandingOnReturn,
      ...(role === 'resident' && { onClosed: this.refreshOutstanding }),
    }
    if (flat_no)
      await paymentModule?.payConfirmation(row, flat_no, { windowFeatures: PAYMENT_WINDOW_FEATURES, ...callbacks })
  }

  /** Refreshes the amounts at every return from the payment window, because the payment may still be incomplete. */
  private refreshOutstandingOnReturn(): void {
    const stopRefreshing = () => removeEventListener('focus', this.refreshOutstanding)
    addEventListener('focus', this.refreshOutstanding)
    this.runLater('paying', PAYMENT_REFRESH_DURATION_MS, stopRefreshing)
    this.onEnd(stopRefreshing)
  }

  /** Shows the unread notices and then the advertisements, once until the page is reloaded or another user signs in. */
  private async showNoticesAndAdsOnce(): Promise<void> {
    if (appCache.get('greeted')) return
    appCache.put('greeted', true)
    const { notices } = this.shell
    const unreadCount = await this.getResultIfLatest('greeting', notices.getResidentUnreadNotice())
    if (unreadCount !== undefined) await notices.getDashboardScreenAd()
  }
}

import { Outstanding, type OutstandingRow } from '@/admin/books/Outstanding'
import type { NoticeRow } from '@/admin/communication/notices/noticeRecord'
import { AdminScreen } from '@/admin/shell/Screen'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { appCache } from '@/common/society/appCache'

const PAYMENT_WINDOW_FEATURES = 'top=200,left=200,width=600,height=600'

/** In milliseconds. A payment that takes longer shows at the next visit. */
const PAYMENT_WATCH_MS = 15 * 60_000

/** A resident's home: the flash news, and what is owed on each plan. */
export class UserApp extends AdminScreen {
  activeNotices: NoticeRow[] = []
  readonly outstanding = this.addController(new Outstanding())

  override start(): void {
    void this.getDashboardActiveNotice()
    if (this.loggedinUser.flat_no) void this.outstanding.load(this.loggedinUser)
    this.shell.navigation.dashboardCall()
    void this.shell.notices.getFooter()
    void this.showNoticesOnce()
  }

  async getDashboardActiveNotice(): Promise<void> {
    const request = DataService.getRequest('myNotices', { category: 'TICKER' })
    const reply = await this.acceptedReply('news', request, { isAccepted: containsList, failureTone: 'info' })
    this.activeNotices = parseListReply<NoticeRow>(reply).rows
  }

  /** Has every amount worked out afresh. Plans that are known are not asked for again. */
  async refreshOutstanding(): Promise<void> {
    const { rows, refresh } = this.outstanding
    await (rows.length ? Promise.all(rows.map(refresh)) : refresh())
  }

  async payConfirmation(row: OutstandingRow): Promise<void> {
    const { flat_no, role } = this.loggedinUser
    const paymentModule = await this.latestResult('pay', import('@/admin/services/payNow'))
    const callbacks = {
      onOpened: this.refreshOnReturn,
      ...(role === 'resident' && { onClosed: this.refreshOutstanding }),
    }
    if (flat_no)
      await paymentModule?.payConfirmation(row, flat_no, { windowFeatures: PAYMENT_WINDOW_FEATURES, ...callbacks })
  }

  /** At each return to this window, since the first may come before the payment is done. */
  private refreshOnReturn(): void {
    const stopRefreshing = () => removeEventListener('focus', this.refreshOutstanding)
    addEventListener('focus', this.refreshOutstanding)
    this.runLater('paying', PAYMENT_WATCH_MS, stopRefreshing)
    this.onEnd(stopRefreshing)
  }

  /** The unread notices and then the advertisements come up once, not at each return to the home. */
  private async showNoticesOnce(): Promise<void> {
    if (appCache.get('greeted')) return
    appCache.put('greeted', true)
    const { notices } = this.shell
    const unread = await this.latestResult('greeting', notices.getResidentUnreadNotice())
    if (unread !== undefined) await notices.getDashboardScreenAd()
  }
}

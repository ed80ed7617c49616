import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { isFlagSet, type Flag } from '@/common/society/records'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { screenHandover } from '@/admin/services/handOver'
import type { SessionController } from '../SessionController'
import { parseAddresses } from './addressesIn'

export interface Notice {
  id: number
  subject: string
  /** Markup. */
  notice?: string
  category?: string
  created_at?: string
  is_read?: Flag
  active?: Flag
  file_urls: string[]
  video_urls: string[]
}

/** These decorate the pages; they are nothing to be read once. */
const STANDING = ['FOOTER', 'HEADER', 'SCREEN', 'MEMBER']

const isActive = (notice: Notice) => isFlagSet(notice.active)

/** The notices that the frame shows around a dashboard, and those that pop up until they are read. */
export class NoticesController extends Controller {
  headers: Notice[] = []
  footers: Notice[] = []
  screenAd: Notice[] = []
  /** The last request brought no notices. */
  hasFailed = false

  constructor(private readonly session: SessionController) {
    super()
  }

  async getHeader(): Promise<void> {
    this.headers = (await this.myNotices('HEADER')) ?? this.headers
  }

  async getFooter(): Promise<void> {
    this.footers = (await this.myNotices('FOOTER'))?.filter(isActive) ?? this.footers
  }

  async getScreenAd(): Promise<void> {
    this.screenAd = (await this.myNotices('SCREEN'))?.filter(isActive) ?? this.screenAd
  }

  /** Shows the advertisements over the screen, if there are any. */
  async getDashboardScreenAd(): Promise<void> {
    await this.getScreenAd()
    if (!this.screenAd.length) return
    await openDialog(() => import('./Advertisement.vue'), { notices: this.screenAd }, { size: 'lg' })
  }

  parentNtcFromDsb(category: string): void {
    screenHandover.leave('ntc_category', category)
  }

  /** Pops up what has come since the last sign-in. Answers how many that were; undefined when it could not ask. */
  async getResidentUnreadNotice(): Promise<number | undefined> {
    const since = this.session.loggedinUser.last_login?.date ?? ''
    const unread = (await this.myNotices())?.filter(
      ({ created_at = '', is_read, category = '' }) =>
        created_at >= since && !isFlagSet(is_read) && !STANDING.includes(category),
    )
    await this.showUnreadNoticPopupRecursive(unread ?? [])
    return unread?.length
  }

  /** From the last to the first. Dismissing one leaves it and the rest unread. */
  async showUnreadNoticPopupRecursive(notices: readonly Notice[], isMarkAllRead = false): Promise<void> {
    const notice = notices.at(-1)
    if (!notice) return
    if (isMarkAllRead) void this.markReadNotice(notice)
    const answer = isMarkAllRead
      ? { allRead: true }
      : await this.noticePopup(notice, { showMarkAllRead: notices.length > 2 })
    if (answer) await this.showUnreadNoticPopupRecursive(notices.slice(0, -1), answer.allRead)
  }

  async noticePopup(notice: Notice, options: { showMarkAllRead?: boolean } = {}) {
    const answer = await openDialog(
      () => import('./NoticePopup.vue'),
      { notice, ...options },
      { ignoresOutsideClick: true, staysOnRouteChange: true },
    )
    if (answer) void this.markReadNotice(notice)
    return answer
  }

  async markReadNotice({ id }: Pick<Notice, 'id'>): Promise<void> {
    await ignoreFailure(DataService.putRequest(encodedPath`notice/markread?id=${id}`))
  }

  private async myNotices(category?: string): Promise<Notice[] | undefined> {
    const reply = await this.latestResult(
      category ?? 'all',
      ignoreFailure(DataService.getRequest('myNotices', { category })),
    )
    if (!this.isPending(category ?? 'all')) this.hasFailed = !containsList(reply)
    if (!containsList(reply)) return undefined
    return parseListReply<Notice>(reply).rows.map((notice) => ({
      ...notice,
      file_urls: parseAddresses(notice.file_urls),
      video_urls: parseAddresses(notice.video_urls),
    }))
  }
}

import type { NoticeRow } from '@/admin/communication/notices/noticeRecord'
import { DataService } from '@/common/http/DataService'
import { hasNoError, replaceErrorByEmptyList } from '@/common/http/reply'
import { LoadedList } from '@/common/ui/lists/LoadedList'

const isNoticeOrFlashNews = ({ category }: NoticeRow) => category === 'NOTICE' || category === 'TICKER'

/** If the site has no notices, the service returns an error, which becomes an empty list here. */
const requestAllNotices = () => replaceErrorByEmptyList(DataService.getRequest('allNotice'))

export class ActiveNotices extends LoadedList<NoticeRow> {
  constructor() {
    super(requestAllNotices)
  }

  get activeNotices(): NoticeRow[] {
    return this.rows.filter(isNoticeOrFlashNews)
  }

  async getDashboardActiveNotice(): Promise<void> {
    await this.load()
  }

  /** Turns flash news into an ordinary notice, so that it stays in the list. */
  async stopFlash(notice: NoticeRow): Promise<void> {
    const saveAsNotice = async () => {
      const currentVersion = await this.loadCurrentVersion(notice)
      const category = currentVersion.category === 'TICKER' ? 'NOTICE' : currentVersion.category
      return DataService.postRequest('updateNotice', { ...currentVersion, category })
    }
    if (await this.sendWrite(`stop ${notice.id}`, saveAsNotice, { isAccepted: hasNoError })) await this.reload()
  }
}

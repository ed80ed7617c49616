import type { NoticeRow } from '@/admin/communication/notices/noticeRecord'
import { DataService } from '@/common/http/DataService'
import { isNoError, errorAsEmptyList } from '@/common/http/reply'
import { LoadedList } from '@/common/ui/lists/LoadedList'

const isOnStrip = ({ category }: NoticeRow) => category === 'NOTICE' || category === 'TICKER'

/** The service answers a site without notices with an error. */
const allNotice = () => errorAsEmptyList(DataService.getRequest('allNotice'))

/** The site's notices and flash news on a dashboard. `ActiveNotices.vue` draws them. */
export class ActiveNotices extends LoadedList<NoticeRow> {
  constructor() {
    super(allNotice)
  }

  get activeNotices(): NoticeRow[] {
    return this.rows.filter(isOnStrip)
  }

  async getDashboardActiveNotice(): Promise<void> {
    await this.load()
  }

  /** Flash news stays as a plain notice. */
  async stopFlash(notice: NoticeRow): Promise<void> {
    const update = async () => {
      const now = await this.loadCurrentVersion(notice)
      const category = now.category === 'TICKER' ? 'NOTICE' : now.category
      return DataService.postRequest('updateNotice', { ...now, category })
    }
    if (await this.sendWrite(`stop ${notice.id}`, update, { isAccepted: isNoError })) await this.reload()
  }
}

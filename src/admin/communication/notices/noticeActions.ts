import { LANG } from '@/common/language/texts'
import { isAdvertisement } from './categories'
import type { DashboardNoticeController } from './DashboardNoticeController'
import { isInformationEntry, isPublished, type NoticeRow } from './noticeRecord'

/** What the office can do with a notice, in the list and in its own view. */
export function noticeActions(screen: DashboardNoticeController, row: NoticeRow) {
  const actions = [
    { label: LANG.EDIT, run: screen.edit, offered: true },
    { label: LANG.PUBLISH, run: screen.publishActiveNotice, offered: !isPublished(row) },
    { label: LANG.READ_REPORT, run: screen.getReadBy, offered: !isAdvertisement(row.category) },
    { label: LANG.STOP_FLASH_NEWS, run: screen.stopFlash, offered: row.category === 'TICKER' },
    { label: LANG.STOP, run: screen.deactivate, offered: row.active && isAdvertisement(row.category) },
    { label: LANG.DEACTIVATE, run: screen.deactivate, offered: row.active && isInformationEntry(row) && row.data },
    { label: LANG.DELETE, run: screen.deleteNoticeConfirm, offered: true },
  ]
  return screen.isReader ? [] : actions.filter(({ offered }) => offered)
}

/*
 * Decides which actions a notice row offers. Each action joins a label and a method of the screen
 * with a condition on the row, and a read-only screen offers none.
 */
import { LANG } from '@/common/language/texts'
import { isAdvertisement } from './categories'
import type { DashboardNoticeController } from './DashboardNoticeController'
import { isInformationEntry, isPublished, type NoticeRow } from './noticeRecord'

/**
 * A published TICKER row that is no information entry gets four actions: edit, read report, stop
 * flash news and delete.
 */
export function getAvailableActions(screen: DashboardNoticeController, row: NoticeRow) {
  const actions = [
    { label: LANG.EDIT, run: screen.edit, isAvailable: true },
    { label: LANG.PUBLISH, run: screen.publishActiveNotice, isAvailable: !isPublished(row) },
    { label: LANG.READ_REPORT, run: screen.getReadBy, isAvailable: !isAdvertisement(row.category) },
    { label: LANG.STOP_FLASH_NEWS, run: screen.stopFlash, isAvailable: row.category === 'TICKER' },
    { label: LANG.STOP, run: screen.deactivate, isAvailable: row.active && isAdvertisement(row.category) },
    { label: LANG.DEACTIVATE, run: screen.deactivate, isAvailable: row.active && isInformationEntry(row) && row.data },
    { label: LANG.DELETE, run: screen.deleteNoticeConfirm, isAvailable: true },
  ]
  // The conditions can also be 0 or null, since `active` is a number and `data` can hold anything.
  // The filter therefore goes by truthiness.
  return screen.isReadOnly ? [] : actions.filter(({ isAvailable }) => isAvailable)
}

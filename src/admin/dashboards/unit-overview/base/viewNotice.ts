import type { NoticeRow } from '@/admin/communication/notices/noticeRecord'
import { openDialog } from '@/common/ui/dialogs/openDialog'

export const viewNotice = (notice: NoticeRow) => openDialog(() => import('./NoticeDialog.vue'), { notice })

import type { Bill } from '@/admin/books/bill'
import { openDialog } from '@/common/ui/dialogs/openDialog'

/** True when the person has pressed `ok`. */
export const showPreview = (shown: { bills?: readonly Bill[]; markup?: string; ok?: string }) =>
  openDialog(() => import('./PreviewDialog.vue'), shown, { size: 'lg' })

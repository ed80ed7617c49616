import type { Bill } from '@/admin/books/bill'
import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Returns true if the person pressed the button with the label `okLabel`. */
export const showPreview = (preview: { bills?: readonly Bill[]; markup?: string; okLabel?: string }) =>
  openDialog(() => import('./PreviewDialog.vue'), preview, { size: 'lg' })

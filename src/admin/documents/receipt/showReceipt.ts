import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Opens a receipt in a dialog, where the person can also create its PDF and e-invoice. */
export const showReceipt = (id: number) => openDialog(() => import('./ReceiptDialog.vue'), { id }, { size: 'lg' })

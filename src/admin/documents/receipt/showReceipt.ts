import { openDialog } from '@/common/ui/dialogs/openDialog'

/** A payment's receipt in a dialog, from which its PDF and its e-invoice are asked for too. */
export const showReceipt = (id: number) => openDialog(() => import('./ReceiptDialog.vue'), { id }, { size: 'lg' })

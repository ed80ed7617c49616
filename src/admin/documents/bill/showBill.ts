import { openDialog } from '@/common/ui/dialogs/openDialog'

/** A bill in a dialog, from which it is printed too. */
export const showBill = (id: number) => openDialog(() => import('./BillDialog.vue'), { id }, { size: 'lg' })

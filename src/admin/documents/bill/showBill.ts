import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Opens a bill in a dialog, where the person can also print it. */
export const showBill = (id: number) => openDialog(() => import('./BillDialog.vue'), { id }, { size: 'lg' })

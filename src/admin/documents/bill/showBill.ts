import { openDialog } from '@/common/ui/dialogs/openDialog'

export const showBill = (id: number) => openDialog(() => import('./BillDialog.vue'), { id }, { size: 'lg' })

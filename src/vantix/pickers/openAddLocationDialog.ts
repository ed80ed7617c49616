import { openDialog } from '@/common/ui/dialogs/openDialog'

export const openAddLocationDialog = (name = '') =>
  openDialog(() => import('../locations/AddLocation.vue'), { name }, { ignoresOutsideClick: true })

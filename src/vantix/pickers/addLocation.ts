import { openDialog } from '@/common/ui/dialogs/openDialog'

/** The add form. It answers the new location; `name` is what a picker was searched for. */
export const openAddLocationDialog = (name = '') =>
  openDialog(() => import('../locations/AddLocation.vue'), { name }, { ignoresOutsideClick: true })

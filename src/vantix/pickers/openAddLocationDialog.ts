import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Opens the form for a new location. Returns the location. A picker passes its search text as the proposed `name`. */
export const openAddLocationDialog = (name = '') =>
  openDialog(() => import('../locations/AddLocation.vue'), { name }, { ignoresOutsideClick: true })

import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Opens the form for a new location, with `name` as the proposed name. Returns the location. */
export const openAddLocationDialog = (name = '') =>
  openDialog(() => import('../locations/AddLocation.vue'), { name }, { ignoresOutsideClick: true })

import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { WithUuid } from '../records/node'

/** Returns the new vendor when `reloadAfterwards` has finished, or undefined if the dialog was closed. */
export const openAddVendorDialog = (options: { asset?: WithUuid; reloadAfterwards?: () => Promise<unknown> } = {}) =>
  openDialog(() => import('./AddVendor.vue'), options)

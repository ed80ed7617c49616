import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { ByUuid } from '../records/node'

/** Returns the new vendor when `reloadAfterwards` has finished, or undefined if the dialog was closed. */
export const openAddVendorDialog = (options: { asset?: ByUuid; reloadAfterwards?: () => Promise<unknown> } = {}) =>
  openDialog(() => import('./AddVendor.vue'), options)

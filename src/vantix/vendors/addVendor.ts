import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { ByUuid } from '../records/node'

/** The new vendor, once `thenRead` is done; undefined when the dialog was dismissed. */
export const openAddVendorDialog = (options: { asset?: ByUuid; reloadAfterwards?: () => Promise<unknown> } = {}) =>
  openDialog(() => import('./AddVendor.vue'), options)

import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { ByUuid } from '../records/node'

/** The new vendor; undefined when the dialog was dismissed. */
export const addVendor = (asset?: ByUuid) => openDialog(() => import('./AddVendor.vue'), { asset })

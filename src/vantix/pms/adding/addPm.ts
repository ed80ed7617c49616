import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { ByUuid } from '@/vantix/records/node'

/** Opens the dialog for a new PM, blank or a copy, and returns the PM. If an asset is given, the PM is linked to it. */
export const addPm = (associateObject?: ByUuid) => openDialog(() => import('./AddPms.vue'), { associateObject })

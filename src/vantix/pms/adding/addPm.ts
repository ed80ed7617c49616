import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { ByUuid } from '@/vantix/records/node'

/** Asks for a new PM, blank or a copy, and answers it. With an asset it is linked to that. */
export const addPm = (associateObject?: ByUuid) => openDialog(() => import('./AddPms.vue'), { associateObject })

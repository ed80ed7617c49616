import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { WithUuid } from '@/vantix/records/node'

/** Adds or copies a maintenance plan in a dialog, and returns the new record, linked to the asset if one is given. */
export const addPm = (associateObject?: WithUuid) => openDialog(() => import('./AddPms.vue'), { associateObject })

import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { Part } from '../records/procurement'

/** The picker stays open until `addPart` returns a truthy value, so that the person can try again after an error. */
export const openPartPicker = (addPart: (part?: Part) => Promise<unknown>) =>
  openDialog(() => import('./AssociateParts.vue'), { addPart })

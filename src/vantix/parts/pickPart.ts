import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { Part } from '../records/procurement'

/** The picker stays open, with its choice, until `add` answers something truthy. */
export const openPartPicker = (addPart: (part?: Part) => Promise<unknown>) =>
  openDialog(() => import('./AssociateParts.vue'), { addPart })

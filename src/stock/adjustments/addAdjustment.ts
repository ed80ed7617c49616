import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { ItemEntry } from '../records/item'

/** For any items, or for the given one alone. Answers the adjustment once it is stored. */
export const addAdjustment = (item?: ItemEntry) =>
  openDialog(() => import('./AddAdjustment.vue'), { item }, { size: 'lg' })

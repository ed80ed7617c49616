import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { PPMNode } from '../records/node'

/** Adds parts without leaving a picker. The dialog stays open for the next, so `itemAdded` hears of each. */
export const addItem = (itemAdded: (item: PPMNode) => unknown) =>
  openDialog(() => import('./AddItem.vue'), { itemAdded }, { size: 'lg' })

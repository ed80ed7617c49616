import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { PPMNode } from '../records/node'

/** Opens the dialog that adds stock items. It stays open, and calls `itemAdded` for each new item. */
export const addItem = (itemAdded: (item: PPMNode) => unknown) =>
  openDialog(() => import('./AddItem.vue'), { itemAdded }, { size: 'lg' })

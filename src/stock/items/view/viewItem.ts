import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { ItemEntry } from '@/stock/records/item'

/** `changed` hears of each change that was stored, also of the item's deletion. */
export const viewItem = (entry: ItemEntry, changed: () => unknown) =>
  openDialog(() => import('./ItemView.vue'), { entry, changed }, { size: 'lg' })

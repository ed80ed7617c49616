import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { StockItem } from '@/stock/records/item'

/** `onChanged` is called after each stored change, and after the item was deleted. */
export const viewItem = (stockItem: StockItem, onChanged: () => unknown) =>
  openDialog(() => import('./ItemView.vue'), { stockItem, onChanged }, { size: 'lg' })

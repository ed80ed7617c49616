import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { StockItem } from '../records/item'

/** Opens the dialog for an adjustment of the given item, or of any items. Returns the stored adjustment. */
export const openAdjustmentDialog = (stockItem?: StockItem) =>
  openDialog(() => import('./AddAdjustment.vue'), { stockItem }, { size: 'lg' })

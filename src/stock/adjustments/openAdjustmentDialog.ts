import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { StockItem } from '../records/item'

/** Without `stockItem`, the person chooses the items in the dialog. Returns the stored adjustment. */
export const openAdjustmentDialog = (stockItem?: StockItem) =>
  openDialog(() => import('./AddAdjustment.vue'), { stockItem }, { size: 'lg' })

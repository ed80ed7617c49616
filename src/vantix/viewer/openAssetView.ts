import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { Asset, AssetRow } from '../records/asset'

/** Shows an asset's viewer in a dialog. `onChanged` hears of each save, and of the deletion. */
export const openAssetView = (object: AssetRow, onChanged?: (asset: Asset) => unknown) =>
  openDialog(
    () => import('../assets/AssetDialog.vue'),
    { object, onChanged },
    { size: 'lg', ignoresOutsideClick: true },
  )

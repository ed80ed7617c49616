import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { Asset, AssetRow } from '../records/asset'

/** Shows the viewer of an asset in a dialog. `onChanged` is called after each save and after a deletion. */
export const openAssetView = (asset: AssetRow, onChanged?: (asset: Asset) => unknown) =>
  openDialog(
    () => import('../assets/AssetDialog.vue'),
    { object: asset, onChanged },
    { size: 'lg', ignoresOutsideClick: true },
  )

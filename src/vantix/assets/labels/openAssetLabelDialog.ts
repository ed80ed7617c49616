import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { AssetLabelsController } from './AssetLabelsController'

export const openAssetLabelDialog = (labelsController: AssetLabelsController) =>
  openDialog(() => import('./AssetLabels.vue'), { labelsController }, { size: 'lg', ignoresOutsideClick: true })

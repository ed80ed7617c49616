import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { QrAccess } from '../records/node'
import type { SaveAccess } from './QrConfigController'

export const openQrConfig = (object: QrAccess, onSave: SaveAccess) =>
  openDialog(() => import('./QrConfig.vue'), { object, onSave }, { ignoresOutsideClick: true })

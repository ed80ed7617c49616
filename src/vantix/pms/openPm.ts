import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { PMRow } from '../records/pm'
import type { EditPmProps } from './editor/EditPmsController'

/** Shows the PM editor in a dialog. `onChanged` hears of each change, and of the deletion without a row. */
export const openPm = (editor: EditPmProps, onChanged: (row?: PMRow) => unknown) =>
  openDialog(() => import('./editor/PmDialog.vue'), { editor, onChanged }, { size: 'lg', stay: true })

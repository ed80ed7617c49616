import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { PMRow } from '../records/pm'

export interface EditPmProps {
  pm: PMRow
  /**
   * Set `load_schedules` if `pm` contains only the maintenance plan. The editor then loads the schedules and the asset.
   */
  conf?: { load_schedules?: boolean }
}

/** Opens a maintenance plan in a dialog. `onChanged` gets the row after each change, and no row after a deletion. */
export const openPm = (editorProps: EditPmProps, onChanged: (row?: PMRow) => unknown) =>
  openDialog(
    () => import('../pms/editor/PmDialog.vue'),
    { editor: editorProps, onChanged },
    { size: 'lg', ignoresOutsideClick: true },
  )

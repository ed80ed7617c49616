import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { PMRow } from '../records/pm'

export interface EditPmProps {
  pm: PMRow
  /**
   * Set `load_schedules` if the caller has only the record of the PM. The editor then loads the schedules and the asset
   * itself.
   */
  conf?: { load_schedules?: boolean }
}

/** Opens the PM editor in a dialog. `onChanged` gets the row after each change, and no row after a deletion. */
export const openPm = (editorProps: EditPmProps, onChanged: (row?: PMRow) => unknown) =>
  openDialog(
    () => import('../pms/editor/PmDialog.vue'),
    { editor: editorProps, onChanged },
    { size: 'lg', ignoresOutsideClick: true },
  )

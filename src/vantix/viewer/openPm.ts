import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { PMRow } from '../records/pm'

export interface EditPmProps {
  pm: PMRow
  /** For a host that has only the PM itself: the editor reads its schedules and its asset. */
  conf?: { load_schedules?: boolean }
}

/** Shows the PM editor in a dialog. `onChanged` hears of each change, and of the deletion without a row. */
export const openPm = (editor: EditPmProps, onChanged: (row?: PMRow) => unknown) =>
  openDialog(
    () => import('../pms/editor/PmDialog.vue'),
    { editor, onChanged },
    { size: 'lg', ignoresOutsideClick: true },
  )

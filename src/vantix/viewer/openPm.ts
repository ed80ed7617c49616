import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { PMRow } from '../records/pm'

export interface EditPmProps {
  pm: PMRow
  /** `load_schedules`: the caller has only the PM, so the editor must load the schedules and the asset. */
  conf?: { load_schedules?: boolean }
}

/** Calls `onChanged` with the row after each change, and without it after a deletion. */
export const openPm = (editor: EditPmProps, onChanged: (row?: PMRow) => unknown) =>
  openDialog(
    () => import('../pms/editor/PmDialog.vue'),
    { editor, onChanged },
    { size: 'lg', ignoresOutsideClick: true },
  )

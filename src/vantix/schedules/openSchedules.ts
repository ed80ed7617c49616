import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { WithUuid } from '../records/node'
import type { Schedule } from '../records/pm'

/** A schedule in the dialog. Without a uuid, it isn't stored yet. */
export type ScheduleDraft = Partial<Schedule> & Pick<Schedule, 'cron'>

export interface ScheduleHost {
  /** A maintenance plan or a compliance item. Without it, the dialog saves nothing and only updates `schedules`. */
  pm?: WithUuid
  type?: 'COMPLIANCE'
  /** The dialog replaces this list whenever the service has accepted a change. */
  schedules?: ScheduleDraft[]
}

export interface ScheduleProps {
  activePm: ScheduleHost
  options?: {
    allowMultiple?: boolean
    /** Opens with a new schedule, even if there are others. */
    isNew?: boolean
  }
}

/** Blocks the page and calls `loadLatest` before the dialog appears. If `loadLatest` throws, no dialog appears. */
export function openSchedules(
  activePm: ScheduleHost,
  options?: ScheduleProps['options'],
  loadLatest?: () => Promise<void>,
) {
  const loadView = async () => {
    await loadLatest?.()
    return import('./AddSchedule.vue')
  }
  return openDialog(loadView, { activePm, options }, { size: 'lg' })
}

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

export const openSchedules = (activePm: ScheduleHost, options?: ScheduleProps['options']) =>
  openDialog(() => import('./AddSchedule.vue'), { activePm, options }, { size: 'lg' })

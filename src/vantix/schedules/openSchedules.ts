import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { ByUuid } from '../records/node'
import type { Schedule } from '../records/pm'

/** One that is not stored has no uuid. */
export type ScheduleDraft = Partial<Schedule> & Pick<Schedule, 'cron'>

export interface ScheduleHost {
  /** The owner: a PM, or a compliance item. Without one, schedules are only chosen and nothing is sent. */
  pm?: ByUuid
  type?: 'COMPLIANCE'
  /** The dialog replaces this list whenever the service has accepted a change. */
  schedules?: ScheduleDraft[]
}

export interface ScheduleProps {
  activePm: ScheduleHost
  options?: {
    allowMultiple?: boolean
    /** Begins with a new one, also where there are some. */
    isNew?: boolean
  }
}

export const openSchedules = (activePm: ScheduleHost, options?: ScheduleProps['options']) =>
  openDialog(() => import('./AddSchedule.vue'), { activePm, options }, { size: 'lg' })

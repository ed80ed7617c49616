import { lastDayOfMonth } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { Pages } from '@/common/ui/lists/Pages'
import { Table } from '@/common/ui/lists/Table'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import { openConfirm } from '../dialogs'
import { createSendOptions } from '../createSendOptions'
import { isActive, type Schedule } from '../records'
import {
  createFrequencyCheck,
  createScheduleRequestBody,
  createStartCheck,
  createRecordWithActiveFlag,
} from './scheduleRecord'

/** The service accepts `start_date`, `end_date` and `status` together, or a single one of the other fields. */
interface ScheduleFilter {
  x_start_date?: string | null
  frequency?: string
  name?: string
  asset_id?: number
  start_date?: string
  end_date?: string
  status?: string
}

export class SchedulesController extends Controller {
  filter: ScheduleFilter = {}
  /** The month for which `getTaskByStatus` loads the escalated schedules, as "YYYY-MM". */
  month = formatDate(new Date(), 'YYYY-MM')
  readonly pages = this.addController(
    new Pages<Schedule, ScheduleFilter>(
      (filter, page_no, per_page) => TaskService.filterTaskMasters({ ...filter, page_no, per_page }),
      { size: 20 },
    ),
  )
  readonly table = new Table(() => this.pages.rows, {
    pageSize: Infinity,
    sort: { key: 'created_at', descending: true },
  })

  /** Replaces the previous filter. An empty name loads all schedules. Any other empty filter loads nothing. */
  setFilterAndSearch(filter: ScheduleFilter): void {
    this.filter = filter
    if ('name' in filter || Object.values(filter).some(Boolean)) void this.pages.search({ ...filter })
  }

  getTaskByStatus(month?: string | null): void {
    if (!month) return
    this.month = month
    this.setFilterAndSearch({ start_date: `${month}-01`, end_date: lastDayOfMonth(`${month}-01`), status: 'ESCALATE' })
  }

  async activeInactiveConfirmation(schedule: Schedule): Promise<void> {
    const active = isActive(schedule) ? 0 : 1
    const question = insertValues(LANG.SWITCH_THIS_PPM, {
      action: active ? LANG.ACTIVATE : LANG.DEACTIVATE,
      name: schedule.name,
    })
    await openConfirm(LANG.DEACTIVATE_TASK_CONFIRMATION, question, () => this.actDeactTaskMaster(schedule, active))
  }

  private async actDeactTaskMaster(schedule: Schedule, active: 0 | 1): Promise<boolean> {
    const record = createRecordWithActiveFlag(schedule, active)
    if (!validateForm([createStartCheck(record), createFrequencyCheck(record)])) return false
    const request = async () =>
      TaskService.updatePpmSchedule(
        createScheduleRequestBody(createRecordWithActiveFlag(await this.pages.loadCurrentVersion(schedule), active)),
      )
    const sendOptions = { ...createSendOptions(LANG.REQUEST_SUBMITTED_SUCCESSFULLY), isRepeatable: true }
    if (!(await this.sendWrite(`toggle ${schedule.id}`, request, sendOptions))) return false
    void this.pages.reload()
    return true
  }
}

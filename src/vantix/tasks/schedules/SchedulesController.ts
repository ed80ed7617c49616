import { lastDayOfMonth } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { Pages } from '@/common/ui/lists/Pages'
import { Table } from '@/common/ui/lists/Table'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import { openConfirm } from '../dialogs'
import { saying } from '../outcome'
import { isActive, type Schedule } from '../records'
import { frequencyCheck, scheduleBody, startCheck, withActive } from './scheduleRecord'

/** The service takes one of the first four at a time, or the last three together. */
interface Filter {
  x_start_date?: string | null
  frequency?: string
  name?: string
  asset_id?: number
  start_date?: string
  end_date?: string
  status?: string
}

/** The schedules that answer one filter. */
export class SchedulesController extends Controller {
  filter: Filter = {}
  /** Of the escalated schedules, as "YYYY-MM". */
  month = formatDate(new Date(), 'YYYY-MM')
  readonly pages = this.addController(
    new Pages<Schedule, Filter>(
      (filter, page_no, per_page) => TaskService.filterTaskMasters({ ...filter, page_no, per_page }),
      { size: 20 },
    ),
  )
  readonly table = new Table(() => this.pages.rows, { pageSize: Infinity, sort: { key: 'created_at', descending: true } })

  /** Replaces the last filter. Emptying a control asks for nothing, but an empty name finds all. */
  show(filter: Filter): void {
    this.filter = filter
    if ('name' in filter || Object.values(filter).some(Boolean)) void this.pages.search({ ...filter })
  }

  getTaskByStatus(month?: string | null): void {
    if (!month) return
    this.month = month
    this.show({ start_date: `${month}-01`, end_date: lastDayOfMonth(`${month}-01`), status: 'ESCALATE' })
  }

  async activeInactiveConfirmation(schedule: Schedule): Promise<void> {
    const active = isActive(schedule) ? 0 : 1
    const question = fill(LANG.SWITCH_THIS_PPM, {
      action: active ? LANG.ACTIVATE : LANG.DEACTIVATE,
      name: schedule.name,
    })
    await openConfirm(LANG.DEACTIVATE_TASK_CONFIRMATION, question, () => this.actDeactTaskMaster(schedule, active))
  }

  private async actDeactTaskMaster(schedule: Schedule, active: 0 | 1): Promise<boolean> {
    const record = withActive(schedule, active)
    if (!validateForm([startCheck(record), frequencyCheck(record)])) return false
    const request = async () =>
      TaskService.updatePpmSchedule(scheduleBody(withActive(await this.pages.loadCurrentVersion(schedule), active)))
    const report = { ...saying(LANG.REQUEST_SUBMITTED_SUCCESSFULLY), isRepeatable: true }
    if (!(await this.sendWrite(`toggle ${schedule.id}`, request, report))) return false
    void this.pages.reload()
    return true
  }
}

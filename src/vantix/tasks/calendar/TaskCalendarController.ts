import { CalendarPeriod } from '@/common/calendar/CalendarPeriod'
import { getYMD, lastDayOfMonth } from '@/common/format/calendarDays'
import { containsList, parseListReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import { openConfirm, showTaskDetails } from '../dialogs'
import { latest } from '../occurrences/TaskUpdates'
import { saying } from '../outcome'
import type { Schedule } from '../records'
import { lookOf, withDays, type CalendarTask, type StoredTask } from './calendarTasks'

/** The stored and the projected tasks of the months that have been on view. */
export class TaskCalendarController extends Controller {
  occurrences: CalendarTask[] = []
  /** Why the last load failed. */
  reason?: string
  private masters?: Schedule[]
  readonly period: CalendarPeriod = this.addController(new CalendarPeriod(() => this.getTasksForMonth()))

  getAllMasters(): Promise<void> {
    this.masters = undefined
    return this.getTasksForMonth()
  }

  override reloadShownData(): void {
    if (this.masters) void this.getAllMasters()
  }

  on(day: string): CalendarTask[] {
    return this.occurrences.filter(({ date, endsAt }) => getYMD(date) <= day && day <= (endsAt ?? getYMD(date)))
  }

  async openChangeStatus(task: CalendarTask): Promise<void> {
    const { name, task_master_id, date } = task
    const request = async () => {
      const { task_id, status } = task.task_id ? task : await latest(task)
      if (status === 'DONE') return { status: 'success' }
      // A projected task has no id, so only its date tells which one is meant.
      return TaskService.updateTask({ task_master_id, status: 'DONE', task_id, ...(!task_id && { date }) })
    }
    const save = () => this.sendWrite(`complete ${task_master_id} ${date}`, request, saying(LANG.TASK_MARKED_COMPLETED))
    if (await openConfirm(LANG.CHANGE_TASK_STATUS, fill(LANG.MARK_TASK_COMPLETED, { name }), save))
      await this.getTasksForMonth()
  }

  async deleteTask({ schedule: { id, name } }: CalendarTask): Promise<void> {
    const save = () =>
      this.sendWrite(`delete ${id}`, () => TaskService.deleteTask({ id }), saying(LANG.TASK_HAS_BEEN_DELETED))
    const lines = [fill(LANG.DELETE_WHOLE_SCHEDULE, { name })]
    if (await askQuestion({ heading: LANG.DELETE, lines, okLabel: LANG.DELETE, isDangerous: true, onSave: save }))
      await this.getAllMasters()
  }

  eventTimesChanged(task: CalendarTask, lastDay: string): void {
    task.endsAt = lastDay
    void showTaskDetails(task.schedule, task.name, lookOf(task).label)
  }

  /** Whole months, also for a week that lies in two. */
  private async getTasksForMonth(): Promise<void> {
    const masters = this.masters ?? (await this.rows<Schedule>(TaskService.getAllMasters()))
    if (!masters) return
    this.masters = masters
    const { from, to } = this.period.days
    const days = { from: `${from.slice(0, 7)}-01`, to: lastDayOfMonth(to) }
    const stored = await this.rows<StoredTask>(TaskService.getAllTaskBetweenDates(days))
    if (stored) this.occurrences = withDays(this.occurrences, days, stored, masters)
  }

  private async rows<Row>(request: Promise<unknown>): Promise<Row[] | undefined> {
    const outcome = await this.replyOrReason('calendar', request, containsList)
    if (outcome) this.reason = outcome.reason
    return outcome?.reply ? parseListReply<Row>(outcome.reply).rows : undefined
  }
}

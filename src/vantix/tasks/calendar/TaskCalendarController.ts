import { CalendarPeriod } from '@/common/calendar/CalendarPeriod'
import { getYMD, lastDayOfMonth } from '@/common/format/calendarDays'
import { containsList, parseListReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import { openConfirm, showTaskDetails } from '../dialogs'
import { loadLatestTask } from '../occurrences/TaskUpdates'
import { createSendOptions } from '../createSendOptions'
import type { Schedule } from '../records'
import { getStatusStyle, replaceTasksOnDays, type CalendarTask, type StoredTask } from './calendarTasks'

/** The tasks of all months shown so far. Tasks that are not stored yet are calculated from their schedules. */
export class TaskCalendarController extends Controller {
  occurrences: CalendarTask[] = []
  /** Why the last load failed. */
  reason?: string
  private schedules?: Schedule[]
  readonly period: CalendarPeriod = this.addController(new CalendarPeriod(() => this.getTasksForMonth()))

  getAllMasters(): Promise<void> {
    this.schedules = undefined
    return this.getTasksForMonth()
  }

  override reloadShownData(): void {
    if (this.schedules) void this.getAllMasters()
  }

  getTasksOnDay(day: string): CalendarTask[] {
    return this.occurrences.filter(({ date, endsAt }) => getYMD(date) <= day && day <= (endsAt ?? getYMD(date)))
  }

  async openChangeStatus(task: CalendarTask): Promise<void> {
    const { name, task_master_id, date } = task
    const sendCompletionIfOpen = async () => {
      const { task_id, status } = task.task_id ? task : await loadLatestTask(task)
      if (status === 'DONE') return { status: 'success' }
      // A repeated task is stored only when it is first changed. Until then it has no id, so its date tells the service
      // which task is meant.
      return TaskService.updateTask({ task_master_id, status: 'DONE', task_id, ...(!task_id && { date }) })
    }
    const complete = () =>
      this.sendWrite(
        `complete ${task_master_id} ${date}`,
        sendCompletionIfOpen,
        createSendOptions(LANG.TASK_MARKED_COMPLETED),
      )
    if (await openConfirm(LANG.CHANGE_TASK_STATUS, insertValues(LANG.MARK_TASK_COMPLETED, { name }), complete))
      await this.getTasksForMonth()
  }

  async deleteTask({ schedule: { id, name } }: CalendarTask): Promise<void> {
    const sendDeletion = () =>
      this.sendWrite(
        `delete ${id}`,
        () => TaskService.deleteTask({ id }),
        createSendOptions(LANG.TASK_HAS_BEEN_DELETED),
      )
    const lines = [insertValues(LANG.DELETE_WHOLE_SCHEDULE, { name })]
    if (
      await openPrompt({ heading: LANG.DELETE, lines, okLabel: LANG.DELETE, isDangerous: true, onSave: sendDeletion })
    )
      await this.getAllMasters()
  }

  eventTimesChanged(task: CalendarTask, lastDay: string): void {
    task.endsAt = lastDay
    void showTaskDetails(task.schedule, task.name, getStatusStyle(task).label)
  }

  /** Loads whole months. If the shown week belongs to two months, both are loaded. */
  private async getTasksForMonth(): Promise<void> {
    const schedules = this.schedules ?? (await this.loadRows<Schedule>(TaskService.getAllMasters()))
    if (!schedules) return
    this.schedules = schedules
    const { from, to } = this.period.days
    const days = { from: `${from.slice(0, 7)}-01`, to: lastDayOfMonth(to) }
    const storedTasks = await this.loadRows<StoredTask>(TaskService.getAllTaskBetweenDates(days))
    if (storedTasks) this.occurrences = replaceTasksOnDays(this.occurrences, days, storedTasks, schedules)
  }

  private async loadRows<Row>(request: Promise<unknown>): Promise<Row[] | undefined> {
    const outcome = await this.getReplyOrFailureReason('calendar', request, containsList)
    if (outcome) this.reason = outcome.reason
    return outcome?.reply ? parseListReply<Row>(outcome.reply).rows : undefined
  }
}

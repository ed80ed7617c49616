import type { Days } from '@/common/calendar/CalendarPeriod'
import { getYMD } from '@/common/format/calendarDays'
import { createMap } from '@/common/format/lookupMaps'
import type { TaskOccurrence, Schedule } from '../records'
import { getNextDates } from '../recurrence'

export type StoredTask = Pick<TaskOccurrence, 'task_master_id' | 'date'> & Partial<TaskOccurrence> & { id?: number }

export interface CalendarTask extends TaskOccurrence {
  schedule: Schedule
  /** The last day, if the person has dragged the end of the task in the calendar. Never sent to the service. */
  endsAt?: string
}

export const STATUS_STYLES = {
  OPEN: { label: 'OPEN', colour: '#dc3912', tone: 'error' },
  PENDING: { label: 'HOLD', colour: '#808080', tone: 'warning' },
  DONE: { label: 'CLOSE', colour: '#9acd32', tone: 'success' },
} as const

export const getStatusStyle = ({ status }: TaskOccurrence) =>
  status === 'DONE' || status === 'PENDING' ? STATUS_STYLES[status] : STATUS_STYLES.OPEN

function createCalendarTask(task: StoredTask, schedule: Schedule): CalendarTask {
  const { type, description, frequency, category, Priority, asset } = schedule
  return {
    ...task,
    ...{ schedule, type, description, frequency, category, Priority },
    task_id: task.task_id ?? task.id,
    name: task.name || schedule.name,
    status: task.status || 'OPEN',
    assign_to: task.assign_to ?? schedule.assign_to,
    form_id: task.form_id ?? schedule.form_id,
    asset_name: asset?.name,
    location: asset?.location,
  }
}

function createProjectedTasks(schedule: Schedule, { from, to }: Days): StoredTask[] {
  const dates = schedule.frequency ? getNextDates(schedule, from, to) : [getYMD(schedule.start_date)]
  return dates.filter(Boolean).map((date) => ({ task_master_id: schedule.id, date }))
}

/**
 * Replaces the tasks on the given days by `storedTasks`. If a schedule has no stored task on one of its dates, a task
 * is calculated. Leaves out tasks whose schedule is not in `schedules`.
 */
export function replaceTasksOnDays(
  currentTasks: CalendarTask[],
  days: Days,
  storedTasks: StoredTask[],
  schedules: Schedule[],
) {
  const schedulesById = createMap(schedules, 'id')
  const tasksOnOtherDays = currentTasks.filter(({ date }) => getYMD(date) < days.from || getYMD(date) > days.to)
  const tasks = new Map<string, CalendarTask>()
  for (const task of [
    ...storedTasks,
    ...tasksOnOtherDays,
    ...schedules.flatMap((schedule) => createProjectedTasks(schedule, days)),
  ]) {
    const schedule = schedulesById[task.task_master_id]
    const key = `${task.task_master_id}_${getYMD(task.date)}`
    if (schedule && !tasks.has(key)) tasks.set(key, createCalendarTask(task, schedule))
  }
  return [...tasks.values()]
}

/** Tasks with the same name share a row. On a day with only unfinished tasks, `closedCountByDay` contains 0. */
export function countClosedTasksByDay(tasks: readonly TaskOccurrence[]) {
  const rows = new Map<string, Record<string, number>>()
  for (const { name, date, status } of tasks) {
    const closedCountByDay = rows.get(name) ?? {}
    closedCountByDay[getYMD(date)] = (closedCountByDay[getYMD(date)] ?? 0) + Number(status === 'DONE')
    rows.set(name, closedCountByDay)
  }
  const days = [...new Set(tasks.map(({ date }) => getYMD(date)))].sort()
  return { days, rows: [...rows].map(([name, closedCountByDay]) => ({ name, closedCountByDay })) }
}

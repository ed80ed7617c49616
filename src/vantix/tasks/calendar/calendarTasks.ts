import type { Days } from '@/common/calendar/CalendarPeriod'
import { getYMD } from '@/common/format/calendarDays'
import { createMap } from '@/common/format/lookupMaps'
import type { Occurrence, Schedule } from '../records'
import { getNextDates } from '../recurrence'

export type StoredTask = Pick<Occurrence, 'task_master_id' | 'date'> & Partial<Occurrence> & { id?: number }

export interface CalendarTask extends Occurrence {
  schedule: Schedule
  /** Where its end was dragged to. Never sent. */
  endsAt?: string
}

export const LOOKS = {
  OPEN: { label: 'OPEN', colour: '#dc3912', tone: 'error' },
  PENDING: { label: 'HOLD', colour: '#808080', tone: 'warning' },
  DONE: { label: 'CLOSE', colour: '#9acd32', tone: 'success' },
} as const

export const lookOf = ({ status }: Occurrence) =>
  status === 'DONE' || status === 'PENDING' ? LOOKS[status] : LOOKS.OPEN

function withSchedule(task: StoredTask, schedule: Schedule): CalendarTask {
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

function projected(schedule: Schedule, { from, to }: Days): StoredTask[] {
  const dates = schedule.frequency ? getNextDates(schedule, from, to) : [getYMD(schedule.start_date)]
  return dates.filter(Boolean).map((date) => ({ task_master_id: schedule.id, date }))
}

/**
 * The calendar with these days built anew: the stored tasks, then what the schedules project. Of a schedule's tasks
 * on one date the first counts, and those of an unknown schedule are left out.
 */
export function withDays(before: CalendarTask[], days: Days, stored: StoredTask[], masters: Schedule[]) {
  const schedules = createMap(masters, 'id')
  const kept = before.filter(({ date }) => getYMD(date) < days.from || getYMD(date) > days.to)
  const tasks = new Map<string, CalendarTask>()
  for (const task of [...stored, ...kept, ...masters.flatMap((schedule) => projected(schedule, days))]) {
    const schedule = schedules[task.task_master_id]
    const key = `${task.task_master_id}_${getYMD(task.date)}`
    if (schedule && !tasks.has(key)) tasks.set(key, withSchedule(task, schedule))
  }
  return [...tasks.values()]
}

/** A row for each name, with how many of its tasks are closed on each day on which it has any. */
export function pivotOf(tasks: readonly Occurrence[]) {
  const rows = new Map<string, Record<string, number>>()
  for (const { name, date, status } of tasks) {
    const closed = rows.get(name) ?? {}
    closed[getYMD(date)] = (closed[getYMD(date)] ?? 0) + Number(status === 'DONE')
    rows.set(name, closed)
  }
  const days = [...new Set(tasks.map(({ date }) => getYMD(date)))].sort()
  return { days, rows: [...rows].map(([name, closed]) => ({ name, closed })) }
}

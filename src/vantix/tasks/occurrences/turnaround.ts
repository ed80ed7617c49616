import { parseServerTime } from '@/common/format/dates'
import type { TaskOccurrence } from '../records'

const HOUR_MS = 3_600_000

/**
 * The turnaround time (TAT): from the creation of the task until it was done, or until now. Zero if the task is not
 * stored yet.
 */
export function findTAT({ status, created_at, updated_at }: TaskOccurrence, now = new Date()) {
  const end = status === 'DONE' ? parseServerTime(updated_at) : now
  const hours = Math.max(0, Math.trunc((Number(end) - Number(parseServerTime(created_at))) / HOUR_MS) || 0)
  return { days: Math.trunc(hours / 24), hours: hours % 24 }
}

/** Returns a text such as "40D 5H". Days or hours that are 0 are left out. */
export function formatTurnaround(task: TaskOccurrence, now?: Date): string {
  const { days, hours } = findTAT(task, now)
  return [days && `${days}D`, hours && `${hours}H`].filter(Boolean).join(' ')
}

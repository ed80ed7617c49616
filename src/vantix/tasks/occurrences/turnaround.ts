import { parseServerTime } from '@/common/format/dates'
import type { Occurrence } from '../records'

const HOUR = 3_600_000

/** From a task's creation until it was done, or until now. Nothing for one that is only projected. */
export function findTAT({ status, created_at, updated_at }: Occurrence, now = new Date()) {
  const end = status === 'DONE' ? parseServerTime(updated_at) : now
  const hours = Math.max(0, Math.trunc((Number(end) - Number(parseServerTime(created_at))) / HOUR) || 0)
  return { days: Math.trunc(hours / 24), hours: hours % 24 }
}

/** "40D 5H", less a part that is 0. */
export function shortTAT(task: Occurrence, now?: Date): string {
  const { days, hours } = findTAT(task, now)
  return [days && `${days}D`, hours && `${hours}H`].filter(Boolean).join(' ')
}

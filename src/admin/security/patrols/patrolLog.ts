import { subtractnoofdays } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/parseJson'
import { isSuccess, type ApiReply } from '@/common/http/reply'

export interface LogFilter {
  group_id?: number
  periodType: 'today' | 'yesterday' | 'week' | 'custom'
  from_date: string
}

/** A guard's scan of a checkpoint. */
export interface LogEntry {
  location_id?: number | string
  guard_name?: string | null
  created_at?: string
}

export type LogReply = ApiReply & { data1?: unknown; report?: unknown }

export const MAX_LOG_ENTRIES = 400

/** For "week", the query has no dates, because the service then returns the last week. */
export function createLogQuery(group_id: number, { periodType, from_date }: LogFilter) {
  const query = { per_page: MAX_LOG_ENTRIES, group_id }
  if (periodType === 'week') return query
  const todayOrYesterday = subtractnoofdays(new Date(), periodType === 'yesterday' ? 1 : 0)
  const day = (periodType === 'custom' && from_date) || formatDate(todayOrYesterday, 'YYYY-M-D')
  return { ...query, from: `${day} 00:00:00`, to: `${day} 23:59:59` }
}

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

/** The entries are in nested groups, which can be lists or records. Each innermost group is one round. */
function findPatrolRounds(group: unknown): LogEntry[][] {
  const members = isObject(group) ? Object.values(group).filter(isObject) : []
  const isRound = members.some((member) => !Object.values(member).every(isObject))
  return isRound ? [members] : members.flatMap(findPatrolRounds)
}

export function parsePatrolLog(reply: LogReply) {
  if (!isSuccess(reply)) return undefined
  const rounds = findPatrolRounds(reply.data1)
  const entries = rounds.flatMap((round, at) => round.map((entry) => ({ ...entry, round: at + 1 })))
  return { entries, report: parseJsonObject<Record<string, unknown>>(reply.report) ?? {} }
}

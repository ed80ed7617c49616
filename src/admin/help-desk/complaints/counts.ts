import type { Complaint, StatusCount } from '@/common/complaints/complaintRecord'
import { BUILT_IN_STATUSES, getStatusLabel, getStatusTone } from '@/common/complaints/statuses'
import type { Constant } from '@/common/society/records'

/** By status name. */
export type Counts = Record<string, number>

/** Closed and cancelled complaints only ever grow, so they are counted and listed by the day. */
export const isByDay = (status: string) => status === 'Closed' || status === 'Cancel'

export const complaintCount = (countByStatus: readonly StatusCount[]): Counts =>
  Object.fromEntries(
    countByStatus.map(({ status, count, count_today }) => [status, isByDay(status) ? (count_today ?? count) : count]),
  )

/** The built-in statuses, then the counted ones that the society added, in its order. */
export function statusesIn(counts: Counts, constants: readonly Constant[]): string[] {
  const orderOf = (status: string) =>
    constants.find(({ type, name }) => type === 'complaintstatus' && name === status)?.order ?? Number.MAX_SAFE_INTEGER
  const custom = Object.keys(counts).filter((status) => !BUILT_IN_STATUSES.includes(status))
  return [...BUILT_IN_STATUSES, ...custom.sort((one, other) => orderOf(one) - orderOf(other))]
}

export const chipOf = (status: string, count: number | null) => ({
  key: status,
  label: getStatusLabel(status),
  tone: getStatusTone(status),
  count,
})

export const countOf = (rows: readonly Complaint[], status: string) =>
  rows.filter((row) => row.status === status).length

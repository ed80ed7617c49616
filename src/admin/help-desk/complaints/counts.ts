import type { Complaint, StatusCount } from '@/common/complaints/complaintRecord'
import { BUILT_IN_STATUSES, statusLabel, statusTone } from '@/common/complaints/statuses'
import { namesOf } from '@/common/society/globalCons'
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

export const tileOf = (status: string, count?: number) => ({
  key: status,
  label: statusLabel(status),
  tone: statusTone(status),
  count,
})

export const countOf = (rows: readonly Complaint[], status: string) =>
  rows.filter((row) => row.status === status).length

/** Near to the colours of the statuses' badges. */
const COLOURS: Record<string, string> = {
  Open: '#c8553d',
  WIP: '#3f7fc4',
  Hold: '#e0a030',
  Reopen: '#c06a9a',
  Resolved: '#56b4bd',
  Closed: '#5a9e5f',
  Cancel: '#7b8a91',
}

export const slicesByStatus = (rows: readonly Complaint[], statuses: readonly string[]) =>
  statuses.map((status) => ({ label: statusLabel(status), value: countOf(rows, status), colour: COLOURS[status] }))

export const slicesByNature = (rows: readonly Complaint[]) =>
  Object.entries(namesOf('complainttype')).map(([id, label]) => ({
    label,
    value: rows.filter(({ complaint_type }) => String(complaint_type) === id).length,
  }))

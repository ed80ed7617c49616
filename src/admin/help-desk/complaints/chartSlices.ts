// Creates the slices of pie charts about complaints.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { getStatusLabel } from '@/common/complaints/statuses'
import { getNameTable } from '@/common/society/globalCons'
import { countWithStatus } from './statusCounts'

// Keep these colours similar to the colours of the status badges.
const STATUS_COLOURS: Record<string, string> = {
  Open: '#c8553d',
  WIP: '#3f7fc4',
  Hold: '#e0a030',
  Reopen: '#c06a9a',
  Resolved: '#56b4bd',
  Closed: '#5a9e5f',
  Cancel: '#7b8a91',
}

export const createStatusSlices = (rows: readonly Complaint[], statuses: readonly string[]) =>
  statuses.map((status) => ({
    label: getStatusLabel(status),
    value: countWithStatus(rows, status),
    colour: STATUS_COLOURS[status],
  }))

export const createNatureSlices = (rows: readonly Complaint[]) =>
  Object.entries(getNameTable('complainttype')).map(([id, label]) => ({
    label,
    value: rows.filter(({ complaint_type }) => String(complaint_type) === id).length,
  }))

import type { Complaint } from '@/common/complaints/complaintRecord'
import { statusLabel } from '@/common/complaints/statuses'
import { getYMD } from '@/common/format/calendarDays'
import { LANG } from '@/common/language/texts'
import type { Fields } from '@/common/ui/dialogs/ask'
import { severities } from '../wording'
import { cStatuses } from './statusRemarks'
import { decimal, type Edits } from './updatedRecord'

const choicesOf = (statuses: string[]) => [...new Set(statuses)].map((value) => ({ value, label: statusLabel(value) }))

export const updateFields = (complaint: Complaint, next: string[]): Fields => ({
  stat: {
    type: 'choice',
    label: LANG.STATUS,
    value: complaint.status,
    choices: choicesOf([complaint.status, ...next]),
  },
  predefined: {
    type: 'choice',
    label: LANG.SELECT_REMARKS,
    choices: () => cStatuses.rows.map(({ remarks }) => ({ value: remarks, label: remarks })),
    shown: () => cStatuses.rows.length,
  },
  remarks: { type: 'lines', label: LANG.REMARKS, value: complaint.remarks ?? '', shown: (form) => !form.predefined },
  amount: { type: 'amount', label: LANG.COMPLAINT_CHARGES, value: decimal(complaint.amount), min: 0 },
  spent_time: { type: 'number', label: LANG.SPENT_TIME_HOURS, value: decimal(complaint.spent_time), min: 0 },
  schedule_date: { type: 'date', label: LANG.SCHEDULE_DATE, value: getYMD(complaint.schedule_date) },
  severity: { type: 'choice', label: LANG.SEVERITY, value: complaint.severity ?? '', choices: severities },
  description: { type: 'lines', label: LANG.DESCRIPTION, value: complaint.description ?? '' },
})

/** A predefined remark takes the place of the typed one. */
export const editsOf = ({ predefined, ...edits }: Edits & { predefined?: string }): Edits =>
  predefined ? { ...edits, remarks: predefined } : edits

export const isUnchanged = (fields: Fields, edits: Record<string, unknown>) =>
  Object.entries(fields).every(([name, { value }]) => (edits[name] || '') === (value || ''))

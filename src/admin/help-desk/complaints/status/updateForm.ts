import type { Complaint } from '@/common/complaints/complaintRecord'
import { statusLabel } from '@/common/complaints/statuses'
import { getYMD } from '@/common/format/calendarDays'
import { withoutEmpty } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import type { Fields } from '@/common/ui/dialogs/ask'
import { severities } from '../wording'
import { cStatuses } from './statusRemarks'

/** The form's answers. `stat` is the chosen status. */
export type Edits = Partial<Complaint> & { stat?: string }

const choicesOf = (statuses: string[]) => [...new Set(statuses)].map((value) => ({ value, label: statusLabel(value) }))
const decimal = (value: unknown) => Number(value) || undefined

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

/** The whole record as the service wants it back, with the sub-nature named in the description. */
export function updatedRecord(complaint: Complaint, { stat: _, ...edits }: Edits, status: string): Partial<Complaint> {
  const record = { ...complaint, ...edits, status }
  const description = record.description ?? ''
  const kind = record.sub_category === 'Others' ? '' : (record.sub_category ?? '')
  const filled = withoutEmpty({
    ...record,
    description: description.includes(kind) ? description : description + kind,
    amount: decimal(record.amount),
    spent_time: decimal(record.spent_time),
    schedule_date: getYMD(record.schedule_date),
  })
  // Charges that were cleared are sent as 0: the service keeps a field that is left out.
  return decimal(complaint.amount) && !filled.amount ? { ...filled, amount: 0 } : filled
}

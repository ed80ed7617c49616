import type { Complaint } from '@/common/complaints/complaintRecord'
import { getYMD } from '@/common/format/calendarDays'
import { withoutEmpty } from '@/common/format/lookupMaps'

/** What was changed on the form. `stat` is the chosen status. */
export type Edits = Partial<Complaint> & { stat?: string }

export const decimal = (value: unknown) => Number(value) || undefined

/** The whole record as the service wants it back, with the sub-nature named in the description. */
export function updatedRecord(complaint: Complaint, { stat, ...edits }: Edits): Partial<Complaint> {
  const record = { ...complaint, ...edits, status: stat ?? complaint.status }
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

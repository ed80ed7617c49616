import type { Complaint } from '@/common/complaints/complaintRecord'
import { getYMD } from '@/common/format/calendarDays'
import { removeEmptyFields } from '@/common/format/lookupMaps'
import { parseAmount, roundAmount } from '@/common/format/money'

/** What was changed on the form. `stat` is the chosen status. */
export type Edits = Partial<Complaint> & { stat?: string }

export const decimal = (value: unknown) => Number(value) || undefined

/** How these are sent once they were cleared: the service keeps a field that is left out. */
const CLEARED = {
  description: '',
  remarks: '',
  spent_time: null,
  schedule_date: null,
  amount: 0,
  tax: 0,
  rating: null,
  staff_remarks: '',
}

/** What changes with the edits: the tax with its charges, and the resident's judgement with a complaint's end. */
function changesWith(complaint: Complaint, { stat, ...edits }: Edits): Partial<Complaint> {
  const before = parseAmount(complaint.amount)
  const isTaxed = before && 'amount' in edits
  return {
    ...edits,
    ...(isTaxed && { tax: roundAmount((parseAmount(complaint.tax) * parseAmount(edits.amount)) / before) }),
    ...(stat === 'Reopen' && { rating: null, staff_remarks: null }),
  }
}

/** The whole record as the service wants it back, with the sub-nature named in the description. */
export function updatedRecord(complaint: Complaint, edits: Edits): Partial<Complaint> {
  const changes = changesWith(complaint, edits)
  const record = { ...complaint, ...changes, status: edits.stat ?? complaint.status }
  const description = record.description ?? ''
  const kind = record.sub_category === 'Others' ? '' : (record.sub_category ?? '')
  const filled = removeEmptyFields({
    ...record,
    description: description.includes(kind) ? description : description + kind,
    amount: decimal(record.amount),
    spent_time: decimal(record.spent_time),
    schedule_date: getYMD(record.schedule_date),
  })
  const isCleared = (name: string) => name in changes && Reflect.get(complaint, name) && !Reflect.get(filled, name)
  return { ...filled, ...Object.fromEntries(Object.entries(CLEARED).filter(([name]) => isCleared(name))) }
}

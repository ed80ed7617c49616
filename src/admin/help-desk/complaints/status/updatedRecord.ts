import type { Complaint } from '@/common/complaints/complaintRecord'
import { getYMD } from '@/common/format/calendarDays'
import { removeEmptyFields } from '@/common/format/lookupMaps'
import { parseAmount, roundAmount } from '@/common/format/money'

/** The fields that were changed in the form. `stat` is the chosen status. */
export type ComplaintEdits = Partial<Complaint> & { stat?: string }

export const toNonZeroNumber = (value: unknown) => Number(value) || undefined

/** The values that delete a field. If a field is left out, the service keeps its stored value. */
const CLEARED_FIELD_VALUES = {
  description: '',
  remarks: '',
  spent_time: null,
  schedule_date: null,
  amount: 0,
  tax: 0,
  rating: null,
  staff_remarks: '',
}

/** `rating` and `staff_remarks` are the resident's feedback. */
function addTaxAndFeedbackChanges(complaint: Complaint, { stat, ...edits }: ComplaintEdits): Partial<Complaint> {
  const previousCharge = parseAmount(complaint.amount)
  const hasChangedCharge = previousCharge && 'amount' in edits
  return {
    ...edits,
    ...(hasChangedCharge && {
      tax: roundAmount((parseAmount(complaint.tax) * parseAmount(edits.amount)) / previousCharge),
    }),
    ...(stat === 'Reopen' && { rating: null, staff_remarks: null }),
  }
}

/** Creates the complete record that an update needs. The service requires the complaint's subtype in `description`. */
export function createUpdatedRecord(complaint: Complaint, edits: ComplaintEdits): Partial<Complaint> {
  const changes = addTaxAndFeedbackChanges(complaint, edits)
  const record = { ...complaint, ...changes, status: edits.stat ?? complaint.status }
  const description = record.description ?? ''
  const subNature = record.sub_category === 'Others' ? '' : (record.sub_category ?? '')
  const filledFields = removeEmptyFields({
    ...record,
    description: description.includes(subNature) ? description : description + subNature,
    amount: toNonZeroNumber(record.amount),
    spent_time: toNonZeroNumber(record.spent_time),
    schedule_date: getYMD(record.schedule_date),
  })
  const isCleared = (name: string) =>
    name in changes && Reflect.get(complaint, name) && !Reflect.get(filledFields, name)
  return {
    ...filledFields,
    ...Object.fromEntries(Object.entries(CLEARED_FIELD_VALUES).filter(([name]) => isCleared(name))),
  }
}

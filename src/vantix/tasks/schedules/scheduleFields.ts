import { LANG } from '@/common/language/texts'
import type { Field, FieldsOf } from '@/common/ui/inputs/fields'
import { isBreakdown } from '../records'
import { byId, byName } from '../TaskLookups'
import type { AddTaskController } from './AddTaskController'
import type { ScheduleRecord } from './scheduleRecord'

const PRIORITIES = [
  { value: 'LOW', label: LANG.LOW },
  { value: 'MEDIUM', label: LANG.MEDIUM },
  { value: 'HIGH', label: LANG.HIGH },
]

const FREQUENCIES = [
  { value: 'W', label: LANG.WEEKLY },
  { value: 'M', label: LANG.MONTHLY },
  { value: 'Q', label: LANG.QUARTERLY },
  { value: 'Y', label: LANG.YEARLY },
  { value: 'D', label: LANG.DAILY },
  { value: 'H', label: LANG.HALF_YEARLY },
]

export function scheduleFields({ lookups, options, openCount }: AddTaskController): FieldsOf<ScheduleRecord> {
  const { short, breakdown, schedule } = options
  const inFull = () => !short
  const frequency: Field<ScheduleRecord> = {
    type: 'choice',
    label: LANG.FREQUENCY,
    required: !short && LANG.SELECT_A_FREQUENCY_LETTER,
    choices: FREQUENCIES,
    isVisible: (record) => !isBreakdown(record),
  }
  return {
    asset_id: { type: 'search', label: LANG.ASSETS_EQUIPMENT_NAME, choices: byId(lookups.assets) },
    start_date: {
      type: 'date',
      label: LANG.START_DATE,
      required: !schedule?.start_week && LANG.START_WEEK_OR_DATE_REQUIRED,
      disabled: breakdown && !short,
      hint: openCount ? `${LANG.PENDING_PPM} - ${openCount}` : undefined,
    },
    name: { type: 'text', label: short ? LANG.TASK_NAME : LANG.TASK, required: true },
    // The short form asks for the frequency after the name, and the full form at the end.
    ...(short && { frequency }),
    Priority: { type: 'choice', label: LANG.PRIORITY, choices: PRIORITIES },
    assign_to: {
      type: 'search',
      label: LANG.ASSIGN_TO,
      choices: lookups.staffChoices,
      isVisible: () => short?.assignTo ?? true,
    },
    form_id: { type: 'choice', label: LANG.CHECKLIST_ASSIGN, choices: byId(lookups.taskChecklist), isVisible: inFull },
    description: { type: 'lines', label: LANG.DESCRIPTION, rows: 2, wide: false },
    remark: { type: 'lines', label: LANG.ADDITIONAL_NOTE, rows: 2, wide: false },
    category: { type: 'search', label: LANG.CATEGORY, choices: byName(lookups.taskCategory) },
    vendor: { type: short ? 'text' : 'search', label: LANG.VENDOR, choices: byName(lookups.taskVendors) },
    emails: { type: 'email', label: LANG.EMAIL_ID, required: true, isVisible: inFull },
    phones: { type: 'phone', label: LANG.PHONE_NO, required: true, isVisible: inFull },
    ...(!short && { frequency }),
  }
}

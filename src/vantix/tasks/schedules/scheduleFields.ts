import { LANG } from '@/common/language/texts'
import type { Field, FieldsOf } from '@/common/ui/inputs/fields'
import { isBreakdown } from '../records'
import { toChoicesById, toChoicesByName } from '../TaskLookups'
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

export function createScheduleFields({ lookups, options, openCount }: AddTaskController): FieldsOf<ScheduleRecord> {
  const { shortFormOptions, isBreakdown: isBreakdownForm, schedule } = options
  const isFullForm = () => !shortFormOptions
  const frequency: Field<ScheduleRecord> = {
    type: 'choice',
    label: LANG.FREQUENCY,
    required: !shortFormOptions && LANG.SELECT_A_FREQUENCY_LETTER,
    choices: FREQUENCIES,
    isVisible: (record) => !isBreakdown(record),
  }
  return {
    asset_id: { type: 'search', label: LANG.ASSETS_EQUIPMENT_NAME, choices: toChoicesById(lookups.assets) },
    start_date: {
      type: 'date',
      label: LANG.START_DATE,
      required: !schedule?.start_week && LANG.START_WEEK_OR_DATE_REQUIRED,
      disabled: isBreakdownForm && !shortFormOptions,
      hint: openCount ? `${LANG.PENDING_PPM} - ${openCount}` : undefined,
    },
    name: { type: 'text', label: shortFormOptions ? LANG.TASK_NAME : LANG.TASK, required: true },
    // The short form asks for the frequency after the name, and the full form at the end.
    ...(shortFormOptions && { frequency }),
    Priority: { type: 'choice', label: LANG.PRIORITY, choices: PRIORITIES },
    assign_to: {
      type: 'search',
      label: LANG.ASSIGN_TO,
      choices: lookups.staffChoices,
      isVisible: () => shortFormOptions?.assignTo ?? true,
    },
    form_id: {
      type: 'choice',
      label: LANG.CHECKLIST_ASSIGN,
      choices: toChoicesById(lookups.taskChecklist),
      isVisible: isFullForm,
    },
    description: { type: 'lines', label: LANG.DESCRIPTION, rows: 2, wide: false },
    remark: { type: 'lines', label: LANG.ADDITIONAL_NOTE, rows: 2, wide: false },
    category: { type: 'search', label: LANG.CATEGORY, choices: toChoicesByName(lookups.taskCategory) },
    vendor: {
      type: shortFormOptions ? 'text' : 'search',
      label: LANG.VENDOR,
      choices: toChoicesByName(lookups.taskVendors),
    },
    emails: { type: 'email', label: LANG.EMAIL_ID, required: true, isVisible: isFullForm },
    phones: { type: 'phone', label: LANG.PHONE_NO, required: true, isVisible: isFullForm },
    ...(!shortFormOptions && { frequency }),
  }
}

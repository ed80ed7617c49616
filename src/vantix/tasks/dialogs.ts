// The small dialogs of the task screens. Those that save stay open until `save` answers something truthy.
import { formatDate, parseServerTime } from '@/common/format/dates'
import { toSentence } from '@/common/format/wording'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { askQuestion, type Answers, type Fields } from '@/common/ui/dialogs/ask'
import { showDetail, showMessageOnly } from '@/common/ui/dialogs/details'
import type { Schedule } from './records'
import { byId, byName, type TaskLookups } from './TaskLookups'

type Save<Entered> = (entered: Entered) => unknown

export const openConfirm = (heading: string, text: string, save: () => unknown) =>
  askQuestion({ heading, lines: [text], onSave: save })

export const showMessage = (heading: string, list: unknown[]) =>
  showMessageOnly(heading, list.map(String).map(toSentence))

function askName(heading: string, placeholder: string, save: Save<{ name: string; remark: string }>) {
  const fields = {
    name: { type: 'text', label: LANG.NAME, placeholder, required: true },
    remark: { type: 'text', label: LANG.REMARKS, placeholder: LANG.ENTER_REMARKS },
  } satisfies Fields
  return askQuestion({ heading, fields, okLabel: LANG.SAVE, onSave: save })
}

const askCategory = (heading: string, placeholder: string) => (type: string, save: Save<object>) =>
  askName(heading, placeholder, ({ name, remark }) => save({ type, Name: name, remark }))

export const openAddCategory = askCategory(LANG.ADD_CATEGORY, LANG.ENTER_CATEGORY_NAME_NEEDED)
export const openAddPPMCategory = askCategory(LANG.ADD_PPM_CATEGORY, LANG.ENTER_PPM_OR_WO_CATEGORY_NAME)

export const openAddConstant = (type: string, save: Save<object>) =>
  askName(fill(LANG.ADD_NAMED, { name: type }), fill(LANG.ENTER_NAME_OF_TYPE, { type }), save)

function staffFields(lookups: TaskLookups) {
  const roles = () =>
    lookups.roles
      .filter(({ name }) => !/resident|admin/i.test(name))
      .map(({ id, name, designation_name }) => ({ value: id, label: designation_name ?? name }))
  const supervisors = () => byId(lookups.allStaff.filter(({ group_name }) => !/groundstaff/i.test(group_name ?? '')))
  return {
    name: { type: 'text', label: LANG.STAFF_NAME, required: true },
    phone_no: { type: 'phone', label: LANG.MOBILE, required: LANG.PHONE_NUMBER_IS_MISSING },
    group_id: { type: 'search', label: LANG.STAFF_ROLE, required: LANG.STAFF_ROLE_IS_MISSSING, choices: roles },
    report_to: {
      type: 'search',
      label: LANG.SUPERVISOR,
      required: LANG.SUPERVISOR_IS_MISSSING,
      choices: supervisors,
      get disabled() {
        return !lookups.allStaff.length
      },
    },
    staff_type: {
      type: 'search',
      label: LANG.TECHNICIAN_TYPE,
      required: LANG.TECHNICIAN_TYPE_IS_MISSSING,
      choices: () => byId(lookups.staffType),
    },
    on_duty: {
      type: 'search',
      label: LANG.EMPLOYMENT_STATUS,
      required: LANG.EMPLOYMENT_STATUS_IS_MISSSING,
      initialValue: 'EMPLOYED',
      choices: () => byName(lookups.empStatus),
    },
    slot_start: { type: 'time', label: LANG.DUTY_START_TIME, required: true, initialValue: '09:00' },
    slot_end: { type: 'time', label: LANG.DUTY_END_TIME, required: true, initialValue: '18:00' },
  } satisfies Fields
}

export type NewUser = Answers<ReturnType<typeof staffFields>>

export const openAddStaff = (lookups: TaskLookups, save: Save<NewUser>) =>
  askQuestion({ heading: LANG.ADD_STAFF, fields: staffFields(lookups), okLabel: LANG.SAVE, onSave: save })

export function showTaskDetails(schedule: Schedule, title: string, status: string) {
  const planned = formatDate(parseServerTime(schedule.start_date))
  const completed = status === 'Completed' ? formatDate(parseServerTime(schedule.completed_at)) : undefined
  const labels = {
    title: LANG.TASK,
    description: LANG.DESCRIPTION,
    category: LANG.CATEGORY,
    frequency: LANG.FREQUENCY,
    planned: LANG.PLANNED_DATE,
    status: LANG.STATUS,
    completed: LANG.COMPLETED_DATE,
  }
  return showDetail(LANG.TASK_DETAILS, { ...schedule, title, planned, status, completed }, labels)
}

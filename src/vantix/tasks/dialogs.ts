// The small dialogs of the task screens. A dialog with `onSave` stays open until that returns a truthy value.
import { formatDate, parseServerTime } from '@/common/format/dates'
import { toSentence } from '@/common/format/wording'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { openPrompt, type Answers, type Fields } from '@/common/ui/dialogs/ask'
import { showDetail, showMessageOnly } from '@/common/ui/dialogs/details'
import type { Schedule } from './records'
import { toChoicesById, toChoicesByName, type TaskLookups } from './TaskLookups'

type SaveHandler<Entered> = (entered: Entered) => unknown

export const openConfirm = (heading: string, text: string, onSave: () => unknown) =>
  openPrompt({ heading, lines: [text], onSave })

export const showMessage = (heading: string, texts: unknown[]) =>
  showMessageOnly(heading, texts.map(String).map(toSentence))

function openNameAndRemarkDialog(
  heading: string,
  placeholder: string,
  onSave: SaveHandler<{ name: string; remark: string }>,
) {
  const fields = {
    name: { type: 'text', label: LANG.NAME, placeholder, required: true },
    remark: { type: 'text', label: LANG.REMARKS, placeholder: LANG.ENTER_REMARKS },
  } satisfies Fields
  return openPrompt({ heading, fields, okLabel: LANG.SAVE, onSave })
}

const createCategoryDialogOpener =
  (heading: string, placeholder: string) => (type: string, save: SaveHandler<object>) =>
    openNameAndRemarkDialog(heading, placeholder, ({ name, remark }) => save({ type, Name: name, remark }))

export const openAddCategory = createCategoryDialogOpener(LANG.ADD_CATEGORY, LANG.ENTER_CATEGORY_NAME_NEEDED)
export const openAddPPMCategory = createCategoryDialogOpener(LANG.ADD_PPM_CATEGORY, LANG.ENTER_PPM_OR_WO_CATEGORY_NAME)

export const openAddConstant = (type: string, onSave: SaveHandler<object>) =>
  openNameAndRemarkDialog(
    insertValues(LANG.ADD_NAMED, { name: type }),
    insertValues(LANG.ENTER_NAME_OF_TYPE, { type }),
    onSave,
  )

function createStaffFields(lookups: TaskLookups) {
  const getStaffRoleChoices = () =>
    lookups.roles
      .filter(({ name }) => !/resident|admin/i.test(name))
      .map(({ id, name, designation_name }) => ({ value: id, label: designation_name ?? name }))
  const getSupervisorChoices = () =>
    toChoicesById(lookups.allStaff.filter(({ group_name }) => !/groundstaff/i.test(group_name ?? '')))
  return {
    name: { type: 'text', label: LANG.STAFF_NAME, required: true },
    phone_no: { type: 'phone', label: LANG.MOBILE, required: LANG.PHONE_NUMBER_IS_MISSING },
    group_id: {
      type: 'search',
      label: LANG.STAFF_ROLE,
      required: LANG.STAFF_ROLE_IS_MISSSING,
      choices: getStaffRoleChoices,
    },
    report_to: {
      type: 'search',
      label: LANG.SUPERVISOR,
      required: LANG.SUPERVISOR_IS_MISSSING,
      choices: getSupervisorChoices,
      get disabled() {
        return !lookups.allStaff.length
      },
    },
    staff_type: {
      type: 'search',
      label: LANG.TECHNICIAN_TYPE,
      required: LANG.TECHNICIAN_TYPE_IS_MISSSING,
      choices: () => toChoicesById(lookups.staffType),
    },
    on_duty: {
      type: 'search',
      label: LANG.EMPLOYMENT_STATUS,
      required: LANG.EMPLOYMENT_STATUS_IS_MISSSING,
      initialValue: 'EMPLOYED',
      choices: () => toChoicesByName(lookups.empStatus),
    },
    slot_start: { type: 'time', label: LANG.DUTY_START_TIME, required: true, initialValue: '09:00' },
    slot_end: { type: 'time', label: LANG.DUTY_END_TIME, required: true, initialValue: '18:00' },
  } satisfies Fields
}

export type NewStaff = Answers<ReturnType<typeof createStaffFields>>

export const openAddStaff = (lookups: TaskLookups, onSave: SaveHandler<NewStaff>) =>
  openPrompt({ heading: LANG.ADD_STAFF, fields: createStaffFields(lookups), okLabel: LANG.SAVE, onSave })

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

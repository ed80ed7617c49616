import { CONSTANTS } from '@/common/constants'
import { getYMD } from '@/common/format/calendarDays'
import { isSameId } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import { createForm, type Answers, type Choice, type Fields } from '@/common/ui/inputs/fields'
import { createPatternChecks } from '@/admin/blocks/contactChecks'
import { addChoiceIfMissing } from '@/admin/blocks/labels'
import { getConstantNameChoices } from '@/admin/blocks/constantNameChoices'
import { isResidentRole } from '@/admin/menu'
import { natures, staffTypes } from '@/admin/services/deskLookUps'
import { toIdChoices, toChoices } from '@/common/ui/inputs/selection'
import { allStaff, employmentStatuses, roles, getWorkplaces, type Staff } from './staffRecord'

/** The list also contains stored names that no longer exist, because the cluster or tower was renamed or removed. */
const getClusterAndTowerChoices = ({ clusters }: { clusters?: unknown }) =>
  [clusters ?? []]
    .flat()
    .reduce<Choice[]>(
      (choices, storedName) => addChoiceIfMissing(choices, String(storedName)),
      getConstantNameChoices('block', 'tower'),
    )

/** The service also lists the roles of residents, which staff can't have. */
const getStaffRoleChoices = () =>
  roles.choices.filter(({ value }) => !isResidentRole({ role: roles.findById(value)!.name }))

const getSupervisorChoices = () =>
  toIdChoices(
    allStaff.rows.filter(({ group_name }) => group_name !== 'groundstaff'),
    ({ phone_no }) => phone_no,
  )

export const PERSON_FIELDS = {
  name: { type: 'text', label: LANG.NAME, required: true },
  phone_no: { type: 'phone', label: LANG.PHONE_NO, required: LANG.PHONE_NUMBER_IS_MISSING },
  email: { type: 'email', label: LANG.EMAIL },
} satisfies Fields

export const WORK_FIELDS = {
  group_id: {
    type: 'choice',
    label: LANG.STAFF_ROLE,
    required: LANG.STAFF_ROLE_IS_MISSSING,
    choices: getStaffRoleChoices,
  },
  staff_type: {
    type: 'choice',
    label: LANG.TECHNICIAN_TYPE,
    required: LANG.TECHNICIAN_TYPE_IS_MISSSING,
    choices: () => staffTypes.choices,
  },
  complaint_category: { type: 'choice', label: LANG.COMPLAINT_NATURE, choices: () => natures.choices },
  report_to: {
    type: 'choice',
    label: LANG.SUPERVISOR,
    required: LANG.SUPERVISOR_IS_MISSSING,
    choices: getSupervisorChoices,
  },
  on_duty: {
    type: 'choice',
    label: LANG.EMPLOYMENT_STATUS,
    required: LANG.EMPLOYMENT_STATUS_IS_MISSSING,
    initialValue: 'EMPLOYED',
    choices: ({ on_duty }: { on_duty?: unknown }) =>
      addChoiceIfMissing(toChoices(employmentStatuses.choices.map(({ label }) => label)), on_duty as string),
  },
  clusters: { type: 'many', label: `${LANG.CLUSTER} / ${LANG.TOWER}`, choices: getClusterAndTowerChoices },
  join_date: { type: 'date', label: LANG.CONTARCT_START_DATE },
  left_date: { type: 'date', label: LANG.CONTRACT_END_DATE },
  slot_start: { type: 'time', label: LANG.DUTY_START_TIME, required: true, initialValue: '09:00' },
  slot_end: { type: 'time', label: LANG.DUTY_END_TIME, required: true, initialValue: '18:00' },
} satisfies Fields

export type StaffForm = Answers<typeof PERSON_FIELDS & typeof WORK_FIELDS>

export const createStaffForm = (): StaffForm => createForm({ ...PERSON_FIELDS, ...WORK_FIELDS })

export const toStaffForm = (staff: Staff): StaffForm => ({
  name: staff.name ?? '',
  phone_no: String(staff.phone_no ?? ''),
  email: staff.email ?? '',
  group_id: staff.group_id ?? undefined,
  staff_type: staff.staff_type ?? undefined,
  complaint_category: staff.complaint_category ?? undefined,
  report_to: staff.report_to ?? undefined,
  on_duty: staff.on_duty,
  clusters: getWorkplaces(staff),
  join_date: getYMD(staff.join_date),
  left_date: getYMD(staff.left_date),
  slot_start: staff.slot_start?.slice(0, 5) ?? '',
  slot_end: staff.slot_end?.slice(0, 5) ?? '',
})

/** Only changed fields must match their pattern. Otherwise an old phone number could prevent other changes. */
export function createStaffChecks(form: StaffForm, storedForm?: StaffForm): Check[] {
  const { join_date, left_date, slot_start, slot_end } = form
  const isChanged = ([, , name]: Check) => form[name as keyof StaffForm] !== storedForm?.[name as keyof StaffForm]
  return [
    [!form.group_id, LANG.STAFF_ROLE_IS_MISSSING, 'group_id'],
    [!form.staff_type, LANG.TECHNICIAN_TYPE_IS_MISSSING, 'staff_type'],
    [!form.phone_no, LANG.PHONE_NUMBER_IS_MISSING, 'phone_no'],
    [!form.report_to, LANG.SUPERVISOR_IS_MISSSING, 'report_to'],
    [!form.on_duty, LANG.EMPLOYMENT_STATUS_IS_MISSSING, 'on_duty'],
    [left_date && !join_date, LANG.CONTRACT_START_DATE_IS_REQUIRED, 'join_date'],
    [
      left_date && join_date > left_date,
      LANG.CONTRACT_END_DATE_MUST_BE_GREATER_THAN_OR_EQUAL_TO_START_DATE,
      'left_date',
    ],
    [
      !slot_start || !slot_end,
      LANG.DUTY_START_AND_DUTY_END_TIME_BOTH_ARE_REQUIRED,
      slot_start ? 'slot_end' : 'slot_start',
    ],
    [!form.name, LANG.STAFF_NAME_REQUIRED, 'name'],
    ...createPatternChecks(form, { name: CONSTANTS.NAME, phone_no: CONSTANTS.PHONE, email: CONSTANTS.EMAIL }).filter(
      isChanged,
    ),
  ]
}

export function createStaffBody({ clusters, ...form }: StaffForm, storedStaff?: Staff) {
  const cluster = getClusterAndTowerChoices({ clusters })
    .map(({ value }) => value)
    .filter((name) => clusters.some((chosenName) => isSameId(chosenName, name)))
  const role = isSameId(form.group_id, storedStaff?.group_id) ? undefined : roles.findById(form.group_id)
  return {
    ...storedStaff,
    ...form,
    ...(storedStaff && role && { group_name: role.name, designation_name: role.designation_name }),
    email: form.email || undefined,
    join_date: form.join_date || undefined,
    left_date: form.left_date || undefined,
    custom: JSON.stringify({ cluster }),
  }
}

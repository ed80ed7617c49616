import { formatTime } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { isFlagSet } from '@/common/society/records'
import type { Fact } from '@/common/ui/fact'
import type { Column } from '@/common/ui/lists/Column'
import { natures, staffTypes } from '@/admin/services/deskLookUps'
import { allStaff, roles, getWorkplaces, type Staff } from './staffRecord'

function formatRoleAndStaffType({ group_id, staff_type }: Staff): string {
  const staffType = staffTypes.getName(staff_type)
  return [roles.getName(group_id), staffType && `(${staffType})`].filter(Boolean).join(' ')
}

const getAccountStatus = ({ banned }: Staff) => (isFlagSet(banned) ? LANG.INACTIVE : LANG.ACTIVE)

export const STAFF_COLUMNS: Column<Staff>[] = [
  { key: 'name', label: LANG.NAME },
  { key: 'designation', label: LANG.DESIGNATION_TYPE, text: formatRoleAndStaffType },
  { key: 'phone_no', label: LANG.PHONE_NO },
  { key: 'on_duty', label: LANG.EMPLOYMENT_STATUS },
  { key: 'slot_start', label: LANG.DUTY_START_TIME, text: (staff) => formatTime(staff.slot_start) },
  { key: 'slot_end', label: LANG.DUTY_END_TIME, text: (staff) => formatTime(staff.slot_end) },
  { key: 'email', label: LANG.EMAIL, hidden: true },
  {
    key: 'banned',
    label: LANG.STATUS,
    text: getAccountStatus,
    tone: ({ banned }) => (isFlagSet(banned) ? 'error' : 'success'),
  },
]

export const createStaffFacts = (staff: Staff): Fact[] => [
  [LANG.DESIGNATION_TYPE, formatRoleAndStaffType(staff)],
  [LANG.PHONE_NO, staff.phone_no],
  [LANG.COMPLAINT_NATURE, natures.getName(staff.complaint_category)],
  [LANG.SUPERVISOR, allStaff.getName(staff.report_to)],
  [LANG.EMPLOYMENT_STATUS, staff.on_duty],
  [LANG.CONTARCT_START_DATE, formatDate(staff.join_date)],
  [LANG.CONTRACT_END_DATE, formatDate(staff.left_date)],
  [LANG.DUTY_START_TIME, formatTime(staff.slot_start)],
  [LANG.DUTY_END_TIME, formatTime(staff.slot_end)],
  [LANG.STATUS, getAccountStatus(staff)],
  [LANG.EMAIL, staff.email],
  [`${LANG.CLUSTER} / ${LANG.TOWER}`, getWorkplaces(staff).join(', ')],
]

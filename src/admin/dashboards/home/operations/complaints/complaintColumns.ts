import { createStatusColumn } from '@/admin/help-desk/complaints/columns'
import { getComplaintType, getComplaintPlace, getAssignedStaffName } from '@/admin/help-desk/complaints/wording'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { formatServerDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

export const colComp = (getType = getComplaintType): Column<Complaint>[] => [
  { key: 'com_no', label: 'C No.' },
  { key: 'unit', label: LANG.UNIT_NO, text: getComplaintPlace },
  { key: 'nature', label: LANG.COMPLAINT_TYPE, text: getType },
  createStatusColumn(),
  dateColumn('created_at', LANG.DATE, formatServerDate),
  { key: 'staff', label: LANG.ASSIGNED_STAFF, text: getAssignedStaffName },
]

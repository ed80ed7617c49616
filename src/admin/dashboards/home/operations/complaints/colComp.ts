import { statusColumn } from '@/admin/help-desk/complaints/columns'
import { natureOf, placeOf, staffOf } from '@/admin/help-desk/complaints/wording'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { formatStampDay } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

export const colComp = (nature = natureOf): Column<Complaint>[] => [
  { key: 'com_no', label: 'C No.' },
  { key: 'unit', label: LANG.UNIT_NO, text: placeOf },
  { key: 'nature', label: LANG.COMPLAINT_TYPE, text: nature },
  statusColumn(),
  dateColumn('created_at', LANG.DATE, formatStampDay),
  { key: 'staff', label: LANG.ASSIGNED_STAFF, text: staffOf },
]

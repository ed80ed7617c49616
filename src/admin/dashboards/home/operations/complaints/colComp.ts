import { natureOf, staffOf, unitOf, areaOf } from '@/admin/help-desk/complaints/wording'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { statusLabel, statusTone } from '@/common/complaints/statuses'
import { formatStampDay } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'

export const colComp = (nature = natureOf): Column<Complaint>[] => [
  { key: 'com_no', label: 'C No.' },
  { key: 'unit', label: LANG.UNIT_NO, text: (row) => unitOf(row) || areaOf(row) },
  { key: 'nature', label: LANG.COMPLAINT_TYPE, text: nature },
  { key: 'status', label: LANG.STATUS, text: (row) => statusLabel(row.status), tone: (row) => statusTone(row.status) },
  { key: 'created_at', label: LANG.DATE, text: (row) => formatStampDay(row.created_at) },
  { key: 'staff', label: LANG.ASSIGNED_STAFF, text: staffOf },
]

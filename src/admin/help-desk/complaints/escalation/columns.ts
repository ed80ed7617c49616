import type { Complaint } from '@/common/complaints/complaintRecord'
import { statusLabel, statusTone } from '@/common/complaints/statuses'
import { formatStamp } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { areaOf, staffOf, unitOf } from '../wording'

export const ESCALATED_COLUMNS: Column<Complaint>[] = [
  { key: 'com_no', label: LANG.COMAPLINT_NUMMBER },
  { key: 'unit', label: LANG.FLAT_NO, text: (row) => unitOf(row) || areaOf(row) },
  { key: 'description', label: LANG.DETAIL, wide: true },
  { key: 'status', label: LANG.STATUS, text: (row) => statusLabel(row.status), tone: (row) => statusTone(row.status) },
  dateColumn('created_at', LANG.RAISED_ON, formatStamp),
  { key: 'staff', label: LANG.ASSIGNED_TO, text: staffOf },
]

import type { Complaint } from '@/common/complaints/complaintRecord'
import { formatStamp } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { statusColumn } from '../columns'
import { placeOf, staffOf } from '../wording'

export const ESCALATED_COLUMNS: Column<Complaint>[] = [
  { key: 'com_no', label: LANG.COMAPLINT_NUMMBER },
  { key: 'unit', label: LANG.FLAT_NO, text: placeOf },
  { key: 'description', label: LANG.DETAIL, wide: true },
  statusColumn(),
  dateColumn('created_at', LANG.RAISED_ON, formatStamp),
  { key: 'staff', label: LANG.ASSIGNED_TO, text: staffOf },
]

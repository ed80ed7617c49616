/*
 * Lays out a complaint as a table row. The place and the assigned staff are worked out from the
 * whole complaint by shared wording helpers, while the status and date columns come from shared
 * factories.
 */
import type { Complaint } from '@/common/complaints/complaintRecord'
import { formatServerTime } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { createStatusColumn } from '../columns'
import { getComplaintPlace, getAssignedStaffName } from '../wording'

export const ESCALATED_COLUMNS: Column<Complaint>[] = [
  { key: 'com_no', label: LANG.COMAPLINT_NUMMBER },
  { key: 'unit', label: LANG.FLAT_NO, text: getComplaintPlace },
  { key: 'description', label: LANG.DETAIL, wide: true },
  createStatusColumn(),
  dateColumn('created_at', LANG.RAISED_ON, formatServerTime),
  { key: 'staff', label: LANG.ASSIGNED_TO, text: getAssignedStaffName },
]

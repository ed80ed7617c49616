// Converts the fields of a complaint to text for people.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { isFinished } from '@/common/complaints/statuses'
import { parseServerTime } from '@/common/format/dates'
import { parseAmount, formatMoney } from '@/common/format/money'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { getNameTable } from '@/common/society/globalCons'
import { getUnitLabel } from '@/common/society/records'

const [MINUTE, HOUR, DAY] = [60_000, 3_600_000, 86_400_000]

const getLookUpName = (tableName: string, id?: string | number | null) => getNameTable(tableName)[id ?? ''] ?? ''

export const getComplaintType = ({ complaint_type }: Complaint) => getLookUpName('complainttype', complaint_type)
export const getCommonAreaName = ({ constant_society_id }: Complaint) =>
  getLookUpName('commonarea', constant_society_id)
export const getComplaintPlace = (row: Complaint) => getUnitLabel(row) || getCommonAreaName(row)
export const getUserName = (id?: string | number | null) => getLookUpName('username', id)
export const getAssignedStaffName = ({ staff_name, staff_id }: Complaint) => staff_name || getUserName(staff_id)

export const formatSummary = (row: Complaint) => [getComplaintType(row), row.description].filter(Boolean).join(': ')

export const formatCharge = ({ amount: charge }: Complaint) => (parseAmount(charge) ? formatMoney(charge) : '')

export const towerFromUnit = (unit?: string | null) =>
  Object.values(getNameTable('tower')).findLast((tower) => unit?.includes(tower)) ?? ''

/** The time since the complaint was logged. For a finished complaint, the time from logging to the last change. */
export function getAgeInMs({ status, created_at, updated_at }: Complaint): number {
  const end = (isFinished(status) && parseServerTime(updated_at)) || new Date()
  return Math.abs(Number(end) - Number(parseServerTime(created_at))) || 0
}

/** By how many days the complaint exceeds the time allowed for it (`sla`). A started day counts as a whole day. */
export const getDaysOverdue = (complaint: Complaint) =>
  complaint.sla == null ? 0 : Math.max(0, Math.ceil(getAgeInMs(complaint) / DAY) - complaint.sla)

/** Returns a text such as "2 day(s) 1 hr 5 min(s)". */
export function formatDuration(milliseconds: number): string {
  const formatCount = (count: number, singular: string, plural: string) =>
    count > 1 ? insertValues(plural, { count }) : count ? singular : ''
  const parts = [
    formatCount(Math.floor(milliseconds / DAY), LANG.SPAN_DAY, LANG.SPAN_DAYS),
    formatCount(Math.floor((milliseconds % DAY) / HOUR), LANG.SPAN_HOUR, LANG.SPAN_HOURS),
    formatCount(Math.floor((milliseconds % HOUR) / MINUTE), LANG.SPAN_MINUTE, LANG.SPAN_MINUTES),
  ]
  return parts.filter(Boolean).join(' ')
}

// A complaint's fields as people read them.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { isFinished } from '@/common/complaints/statuses'
import { parseServerTime } from '@/common/format/dates'
import { parseAmount, formatMoney } from '@/common/format/money'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { getNames } from '@/common/society/globalCons'
import { getUnitLabel } from '@/common/society/records'

const [MINUTE, HOUR, DAY] = [60_000, 3_600_000, 86_400_000]

const nameIn = (table: string, id?: string | number | null) => getNames(table)[id ?? ''] ?? ''

export const getComplaintType = ({ complaint_type }: Complaint) => nameIn('complainttype', complaint_type)
export const areaOf = ({ constant_society_id }: Complaint) => nameIn('commonarea', constant_society_id)
/** Its unit, or else its common area. */
export const getComplaintPlace = (row: Complaint) => getUnitLabel(row) || areaOf(row)
export const userName = (id?: string | number | null) => nameIn('username', id)
export const getAssignedStaffName = ({ staff_name, staff_id }: Complaint) => staff_name || userName(staff_id)

export const summaryOf = (row: Complaint) => [getComplaintType(row), row.description].filter(Boolean).join(': ')

export const chargeOf = ({ amount: charge }: Complaint) => (parseAmount(charge) ? formatMoney(charge) : '')

export const towerFromUnit = (unit?: string | null) =>
  Object.values(getNames('tower')).findLast((tower) => unit?.includes(tower)) ?? ''

/** Milliseconds since it was logged: until now, or until its last change once it is over. */
export function ageOf({ status, created_at, updated_at }: Complaint): number {
  const end = (isFinished(status) && parseServerTime(updated_at)) || new Date()
  return Math.abs(Number(end) - Number(parseServerTime(created_at))) || 0
}

/** By how many days it has outrun its service level; a day begun counts. */
export const beyond = (complaint: Complaint) =>
  complaint.sla == null ? 0 : Math.max(0, Math.ceil(ageOf(complaint) / DAY) - complaint.sla)

/** Milliseconds as "2 day(s) 1 hr 5 min(s)". */
export function duration(span: number): string {
  const say = (count: number, one: string, many: string) => (count > 1 ? fill(many, { count }) : count ? one : '')
  const parts = [
    say(Math.floor(span / DAY), LANG.SPAN_DAY, LANG.SPAN_DAYS),
    say(Math.floor((span % DAY) / HOUR), LANG.SPAN_HOUR, LANG.SPAN_HOURS),
    say(Math.floor((span % HOUR) / MINUTE), LANG.SPAN_MINUTE, LANG.SPAN_MINUTES),
  ]
  return parts.filter(Boolean).join(' ')
}

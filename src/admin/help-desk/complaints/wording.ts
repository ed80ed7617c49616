// A complaint's fields as people read them.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { isOver } from '@/common/complaints/statuses'
import { serverTime } from '@/common/format/dates'
import { amount, money } from '@/common/format/money'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { namesOf } from '@/common/society/globalCons'
import { unitLabel } from '@/common/society/records'

const [MINUTE, HOUR, DAY] = [60_000, 3_600_000, 86_400_000]

const nameIn = (table: string, id?: string | number | null) => namesOf(table)[id ?? ''] ?? ''

export const natureOf = ({ complaint_type }: Complaint) => nameIn('complainttype', complaint_type)
export const areaOf = ({ constant_society_id }: Complaint) => nameIn('commonarea', constant_society_id)
/** Its unit, or else its common area. */
export const placeOf = (row: Complaint) => unitLabel(row) || areaOf(row)
export const userName = (id?: string | number | null) => nameIn('username', id)
export const staffOf = ({ staff_name, staff_id }: Complaint) => staff_name || userName(staff_id)

export const summaryOf = (row: Complaint) => [natureOf(row), row.description].filter(Boolean).join(': ')

export const chargeOf = ({ amount: charge }: Complaint) => (amount(charge) ? money(charge) : '')

export const towerFromUnit = (unit?: string | null) =>
  Object.values(namesOf('tower')).findLast((tower) => unit?.includes(tower)) ?? ''

/** Milliseconds since it was logged: until now, or until its last change once it is over. */
export function ageOf({ status, created_at, updated_at }: Complaint): number {
  const end = (isOver(status) && serverTime(updated_at)) || new Date()
  return Math.abs(Number(end) - Number(serverTime(created_at))) || 0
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

import { formatStamp } from '@/common/format/dates'
import { decoded } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import { isSet, type Flag } from '@/common/society/records'
import type { Tone } from '@/common/toast'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

/** Somebody's arrival at the gate. */
export interface Visit {
  id: number
  name?: string | null
  mobile?: string | null
  purpose?: string | null
  in_time?: string | null
  out_time?: string | null
  /** The resident's answer; none while the visitor waits. */
  allow?: Flag | null
  attended?: Flag | null
  /** What the gate's form asked besides, by column name, as JSON text. */
  data?: string | object | null
}

export const isWaiting = (visit: Visit) => visit.allow == null && !visit.out_time

export const isInside = (visit: Visit) => isSet(visit.allow ?? 0) && !visit.out_time

export const mayBeAttended = (visit: Visit) => isInside(visit) && !isSet(visit.attended ?? 0)

function stateOf(visit: Visit): [label: string, tone?: Tone] {
  if (isWaiting(visit)) return [LANG.PENDING, 'warning']
  if (isInside(visit)) return [mayBeAttended(visit) ? LANG.VISIT_ACCEPTED : LANG.ACCEPTE_AND_ATTENDED, 'success']
  return visit.out_time ? [LANG.VISIT_COMPLETED, 'info'] : [LANG.REJECTED, 'error']
}

const furtherAnswers = ({ data }: Visit) =>
  Object.values(decoded(data) ?? {})
    .filter((answer) => answer && typeof answer === 'string')
    .join(', ')

export const VISIT_COLUMNS: Column<Visit>[] = [
  { key: 'name', label: LANG.VISITOR_NAME },
  { key: 'mobile', label: LANG.MOBILE },
  { key: 'purpose', label: LANG.PURPOSE },
  dateColumn('in_time', LANG.ENTRY, formatStamp),
  { key: 'data', label: LANG.DETAILS, text: furtherAnswers },
  { key: 'allow', label: LANG.STATUS, text: (visit) => stateOf(visit)[0], tone: (visit) => stateOf(visit)[1] },
]

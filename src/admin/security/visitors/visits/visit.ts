import { formatServerTime } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Tone } from '@/common/toast'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

export interface Visit {
  id: number
  name?: string | null
  mobile?: string | null
  purpose?: string | null
  in_time?: string | null
  out_time?: string | null
  /** The resident's answer. It is null while the visitor is waiting. */
  allow?: Flag | null
  attended?: Flag | null
  /** The answers to the gate's additional questions, such as `{ coming_from: 'Pune' }`: an object or its JSON text. */
  data?: string | object | null
}

function getStatusLabelAndTone({ allow, attended, out_time }: Visit): [label: string, tone?: Tone] {
  if (out_time) return [LANG.VISIT_COMPLETED, 'info']
  if (allow === undefined) return ['']
  if (allow === null) return [LANG.PENDING, 'warning']
  if (!isFlagSet(allow)) return [LANG.REJECTED, 'error']
  return [isFlagSet(attended ?? 0) ? LANG.ACCEPTE_AND_ATTENDED : LANG.VISIT_ACCEPTED, 'success']
}

const joinTextAnswers = ({ data }: Visit) =>
  Object.values(parseJsonObject(data) ?? {})
    .filter((answer) => answer && typeof answer === 'string')
    .join(', ')

export const VISIT_COLUMNS: Column<Visit>[] = [
  { key: 'name', label: LANG.VISITOR_NAME },
  { key: 'mobile', label: LANG.MOBILE },
  { key: 'purpose', label: LANG.PURPOSE },
  dateColumn('in_time', LANG.ENTRY, formatServerTime),
  { key: 'data', label: LANG.DETAILS, text: joinTextAnswers },
  {
    key: 'allow',
    label: LANG.STATUS,
    text: (visit) => getStatusLabelAndTone(visit)[0],
    tone: (visit) => getStatusLabelAndTone(visit)[1],
  },
]

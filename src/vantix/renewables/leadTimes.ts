import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'

export const DEFAULT_LEAD_TIME = '-1440'

/** How long before its due date a record gets the status "OPEN", in negative hours. A month counts as 720 hours. */
export const LEAD_TIMES = [
  { value: '-2880', label: insertValues(LANG.LEAD_MONTHS, { count: 4 }) },
  { value: '-2160', label: insertValues(LANG.LEAD_MONTHS, { count: 3 }) },
  { value: '-1440', label: insertValues(LANG.LEAD_MONTHS, { count: 2 }) },
  { value: '-720', label: `1 ${LANG.MONTH}` },
  { value: '-336', label: LANG.LEAD_TWO_WEEKS },
  { value: '-168', label: `1 ${LANG.WEEK}` },
  { value: '-48', label: LANG.LEAD_TWO_DAYS },
  { value: '-24', label: `1 ${LANG.DAY}` },
  { value: '', label: '-' },
]

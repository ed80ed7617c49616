import { formatPeriod } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { encodedPath } from '@/common/http/address'
import { LANG } from '@/common/language/texts'
import type { Fields } from '@/common/ui/inputs/fields'

export interface Period {
  fromDate: string
  toDate: string
}

export const PERIOD_FIELDS = {
  fromDate: { type: 'date', label: LANG.FROM },
  toDate: { type: 'date', label: LANG.TO },
} satisfies Fields

export const fillMissingDatesWithToday = ({ fromDate, toDate }: Partial<Period> = {}): Period => ({
  fromDate: fromDate || today(),
  toDate: toDate || today(),
})

export const toPeriodPath = ({ fromDate, toDate }: Period) => encodedPath`/${fromDate}/${toDate}`

export const describePeriod = ({ fromDate, toDate }: Period) => formatPeriod(fromDate, toDate)

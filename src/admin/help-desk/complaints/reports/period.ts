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

/** A date that is not set means today. */
export const getPeriod = ({ fromDate, toDate }: Partial<Period> = {}): Period => ({
  fromDate: fromDate || today(),
  toDate: toDate || today(),
})

export const periodPath = ({ fromDate, toDate }: Period) => encodedPath`/${fromDate}/${toDate}`

export const periodInWords = ({ fromDate, toDate }: Period) => formatPeriod(fromDate, toDate)
